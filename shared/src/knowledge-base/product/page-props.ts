import type { KbOverview } from '../api/records';
import type { KnowledgeBaseProductPageProps } from './props';
import type { ProductReadings } from './use-product-readings';
import type { SupplementChoice } from './SupplementDialog';
import type { Work } from './use-work';

/** What the page has found out, for what it then shows. */
export interface KbPageProps extends KnowledgeBaseProductPageProps {
  overview: KbOverview;
  readings: ProductReadings;
  work: Work;
  supplement: SupplementChoice;
  onSupplementChange: (choice: SupplementChoice) => void;
}
