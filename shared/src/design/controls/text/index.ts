export { CopyableText, useCopy } from './CopyableText';
export { GeneralExpandableText } from './GeneralExpandableText';
export { GeneralText } from './GeneralText';
