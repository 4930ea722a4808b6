import { Loaded } from '@/design/screen';
import { KbMarkdown } from '../markdown/KbMarkdown';
import type { KbDeliverablesPageProps } from './props';
import { useKbPage } from './use-kb-page';

export function KbDeliverablesPage({ slug, refreshToken }: KbDeliverablesPageProps) {
  const page = useKbPage(slug && `/deliverables/${slug}.md`, refreshToken);
  return (
    <Loaded reading={page} name="业务档案">
      {({ content, markdown }) => <KbMarkdown markdown={content || markdown || ''} />}
    </Loaded>
  );
}
