import { useEffect } from 'react';
import { Loaded } from '@/design/screen';
import { KbMarkdown } from '../markdown/KbMarkdown';
import type { KbWikiPageProps } from './props';
import { useKbPage } from './use-kb-page';

export function KbWikiPage({ pagePath, refreshToken, onTitleChange }: KbWikiPageProps) {
  const page = useKbPage(pagePath, refreshToken);
  const title = page.data?.title ?? '';
  useEffect(() => onTitleChange(title), [title, onTitleChange]);
  return (
    <Loaded reading={page} name="页面">
      {({ content, markdown }) => <KbMarkdown markdown={content || markdown || ''} />}
    </Loaded>
  );
}
