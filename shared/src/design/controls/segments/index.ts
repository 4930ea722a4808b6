export { SegmentedControl, type Segment } from './SegmentedControl';
