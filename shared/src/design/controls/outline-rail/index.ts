export { OutlineRail } from './OutlineRail';
export {
  getOutlineWindow,
  OUTLINE_RAIL_ITEM_GAP,
  OUTLINE_RAIL_ITEM_HEIGHT,
  OUTLINE_RAIL_MAX_ITEMS,
} from './outline-window';
