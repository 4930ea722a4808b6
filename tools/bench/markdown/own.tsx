/*
 * Mounts the client's own Markdown renderer in the benchmark page, inside the theme provider;
 * Mermaid rendering stays deferred until the text is complete.
 */
import '../../../renderer/page-styles';
import { StreamMarkdownWrapper } from '@/design/markdown/StreamMarkdownWrapper';
import { ThemeProvider } from '@/design/theme/theme-context';
import { mount } from './harness';

mount(
  ({ text, done }) => (
    <StreamMarkdownWrapper content={text} isVerySmallScreen={false} deferMermaidRender={!done} />
  ),
  (page) => <ThemeProvider>{page}</ThemeProvider>,
);
