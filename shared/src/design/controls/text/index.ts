export { GeneralExpandableText } from './GeneralExpandableText';
export { GeneralText } from './GeneralText';
