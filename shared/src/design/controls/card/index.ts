export { Card } from './Card';
export { DiscountLabel, type DiscountLabelProps } from './DiscountLabel';
export { LinearGradient } from './LinearGradient';
