export { CopyableText } from './CopyableText';
export { GeneralExpandableText } from './GeneralExpandableText';
export { GeneralText } from './GeneralText';
