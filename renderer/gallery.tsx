import { createElement, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { ExternalLinkConfirmProvider } from '@/design/controls/external-link/ExternalLinkConfirmProvider';
import type { GalleryEntry } from '@/design/gallery-entry';
import { ThemeProvider } from '@/design/theme/theme-context';
import { desktopToastConfig, ToastComponent } from '@/platform/toast';
import styles from './gallery.module.css';
import './page-styles';

const modules = import.meta.glob<{ default: GalleryEntry }>('../shared/src/**/*.gallery.tsx', {
  eager: true,
});
const entries = Object.entries(modules)
  .map(([path, module]) => ({ name: path.replace(/^.*\/|\.gallery\.tsx$/g, ''), ...module.default }))
  .toSorted((one, other) => one.name.localeCompare(other.name));

// ?only=GeneralModal shows one control, ?theme=dark the dark palette.
const query = new URLSearchParams(window.location.search);
const only = query.get('only');
const shown = only ? entries.filter((entry) => entry.name === only) : entries;

const draw = (state: ReactNode | (() => ReactNode)): ReactNode =>
  typeof state === 'function' ? createElement(state) : state;

function Entry({ name, title, states, wide }: GalleryEntry & { name: string }) {
  return (
    <section id={name} className={styles.entry}>
      <h2>
        {title} <code>{name}</code>
      </h2>
      <div className={wide ? styles.wide : styles.states}>
        {Object.entries(states).map(([label, state]) => (
          <figure key={label}>
            <figcaption>{label}</figcaption>
            {draw(state)}
          </figure>
        ))}
      </div>
    </section>
  );
}

const container = document.getElementById('root');
if (container) {
  createRoot(container).render(
    <ThemeProvider defaultTheme={query.get('theme') === 'dark' ? 'dark' : 'light'}>
      <ExternalLinkConfirmProvider>
        <div className={styles.page}>
          <nav>
            <a href="?theme=light">浅色</a>
            <a href="?theme=dark">深色</a>
            {entries.map(({ name, title }) => (
              <a key={name} href={`?only=${name}`}>
                {title}
              </a>
            ))}
          </nav>
          <main>
            {shown.map((entry) => (
              <Entry key={entry.name} {...entry} />
            ))}
          </main>
        </div>
        <ToastComponent config={desktopToastConfig} />
      </ExternalLinkConfirmProvider>
    </ThemeProvider>,
  );
}
