import { lazyPart } from '@/platform/lazy-part';
import { KnowledgeBaseSecondNav } from '@/shell/slots';

KnowledgeBaseSecondNav.fill(
  lazyPart(async () => (await import('./navigation/KnowledgeBaseSecondNav')).KnowledgeBaseSecondNav),
);
