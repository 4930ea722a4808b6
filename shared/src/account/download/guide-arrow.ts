export const WECHAT_GUIDE_BUBBLE_WIDTH = 220;
const WECHAT_GUIDE_BUBBLE_RIGHT = 10;
const WECHAT_GUIDE_BUBBLE_TOP = 96;
const BEND = 8;

/** The bubble's place, and the arrow from its upper edge to WeChat's menu. */
export function buildWechatGuideArrow(windowWidth: number) {
  const x = windowWidth - WECHAT_GUIDE_BUBBLE_RIGHT - WECHAT_GUIDE_BUBBLE_WIDTH / 2;
  const menu = windowWidth - 26;
  const top = WECHAT_GUIDE_BUBBLE_TOP;
  const bend = `a${BEND} ${BEND} 0 0`;
  return {
    line: `M${x} ${top}V80${bend} 1 ${BEND} -${BEND}H${menu - BEND}${bend} 0 ${BEND} -${BEND}V56`,
    head: `M${menu} 48L${menu - 6} 56H${menu + 6}Z`,
    top,
    right: WECHAT_GUIDE_BUBBLE_RIGHT,
  };
}
