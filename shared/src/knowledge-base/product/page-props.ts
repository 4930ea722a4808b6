import type { KbOverview } from '../api/records';
import type { KnowledgeBaseProductPageProps } from './props';
import type { ProductReadings } from './use-product-readings';
import type { SupplementChoice } from './SupplementDialog';
import type { TaskRunner } from './use-task-runner';

/** Props shared by the page's frames. */
export interface KbPageProps extends KnowledgeBaseProductPageProps {
  overview: KbOverview;
  readings: ProductReadings;
  taskRunner: TaskRunner;
  supplement: SupplementChoice;
  onSupplementChange: (choice: SupplementChoice) => void;
}
