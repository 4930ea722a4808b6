export { Card } from './Card';
export { DiscountLabel } from './DiscountLabel';
export { LinearGradient } from './LinearGradient';
