import { CircleQuestionMark, Send } from 'lucide-react';
import { useEffect, useRef, useState, type ReactNode } from 'react';
import { GeneralPopover } from '@/design/controls/popover';
import { getLocalImageSource } from '@/platform/local-image';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import styles from './nav.module.css';

const PUBLIC_POOL_FLOW_IMAGE = 'customer/public_pool_group_flow.png';
const PUBLIC_POOL_FLOW_WIDTH = 602;
const PUBLIC_POOL_FLOW_HEIGHT = 380;
const AGENT_POOL_FLOW_IMAGE = 'customer/agent_pool_flow.png';
const AGENT_POOL_FLOW_WIDTH = 424;
const AGENT_POOL_FLOW_HEIGHT = 219;

const DELAY = 200;

const OutreachPill = () => (
  <button
    type="button"
    className={styles.pill}
    onClick={() => navigation.navigate(NAVIGATION_ROUTES.OUTREACH)}
  >
    <Send size={12} aria-hidden />
    智能触达
  </button>
);

interface HelpProps {
  label: string;
  image: string;
  /** Size of the image in px. */
  width: number;
  height: number;
  children: ReactNode;
}

/**
 * A help icon with a popover. It is open while the pointer is over either; a press keeps it open until the next one.
 */
function Help({ label, image, width, height, children }: HelpProps) {
  const [open, setOpen] = useState<'hovered' | 'pressed' | false>(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const setOpenLater = (next: (now: typeof open) => typeof open) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setOpen(next), DELAY);
  };
  const hoverProps = {
    onPointerEnter: ({ pointerType }: { pointerType: string }) => {
      if (pointerType !== 'touch') setOpenLater((current) => current || 'hovered');
    },
    onPointerLeave: () => setOpenLater((current) => (current === 'hovered' ? false : current)),
  };
  return (
    <GeneralPopover
      visible={open !== false}
      onOpenChange={() => setOpen(false)}
      // The overlay that catches outside presses would lie between pointer and icon.
      dismissOnOutsidePress={open === 'pressed'}
      placement="right"
      triggerStyle={{ width: 'fit-content' }}
      content={
        <div className={styles.help} style={{ maxWidth: width + 32 }} {...hoverProps}>
          <p>{children}</p>
          <img src={getLocalImageSource(image).uri} width={width} height={height} alt="" />
        </div>
      }
    >
      <button
        type="button"
        className={styles.question}
        aria-label={label}
        aria-expanded={open !== false}
        onClick={() => {
          clearTimeout(timer.current);
          setOpen(open === 'pressed' ? false : 'pressed');
        }}
        {...hoverProps}
      >
        <CircleQuestionMark size={14} aria-hidden />
      </button>
    </GeneralPopover>
  );
}

export const GroupHelp = () => (
  <Help
    label="公海分组说明"
    image={PUBLIC_POOL_FLOW_IMAGE}
    width={PUBLIC_POOL_FLOW_WIDTH}
    height={PUBLIC_POOL_FLOW_HEIGHT}
  >
    通过给公海设置不同的分组，可以实现对
    <OutreachPill />
    助手的触达目标进行分类管理。
  </Help>
);

export const PoolHelp = () => (
  <Help
    label="智能触达池说明"
    image={AGENT_POOL_FLOW_IMAGE}
    width={AGENT_POOL_FLOW_WIDTH}
    height={AGENT_POOL_FLOW_HEIGHT}
  >
    每个
    <OutreachPill />
    助手都有自己的触达池。加入触达池的潜客将会被锁定，无法被其他助手同时触达。
  </Help>
);
