import { navigation } from '@/routing/navigation';
import { KnowledgeBaseProductPage } from '../product/KnowledgeBaseProductPage';
import { useWindowState } from '../view/use-window-state';

/** The screen behind every address of the knowledge base but a report's. */
export default function KnowledgeBasePage() {
  useWindowState();
  return <KnowledgeBaseProductPage onOpenRoute={(path) => navigation.navigate(path)} />;
}
