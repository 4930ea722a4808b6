export { OutreachBilingualSegments } from './OutreachBilingualSegments';
export { useOutreachBilingual, type OutreachBilingual } from './use-bilingual';
