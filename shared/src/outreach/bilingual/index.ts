export { OutreachBilingualSegments } from './OutreachBilingualSegments';
export { OutreachBilingualText } from './OutreachBilingualText';
export { useOutreachBilingual, type OutreachBilingual } from './use-bilingual';
