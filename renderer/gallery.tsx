import { createElement, Fragment, type ReactNode } from 'react';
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
  .map(([path, module]) => ({
    name: path.replace(/^.*\/|\.gallery\.tsx$/g, ''),
    isPattern: path.includes('/design/screen/'),
    ...module.default,
  }))
  .toSorted((one, other) => one.name.localeCompare(other.name));
// Page patterns are listed first.
const groups = {
  页面由此组成: entries.filter(({ isPattern }) => isPattern),
  控件: entries.filter(({ isPattern }) => !isPattern),
};

// `?only=GeneralModal` shows a single control, `?theme=dark` the dark theme.
const query = new URLSearchParams(window.location.search);
const only = query.get('only');
const theme = query.get('theme') === 'dark' ? 'dark' : 'light';
const visibleEntries = only ? entries.filter((entry) => entry.name === only) : Object.values(groups).flat();

const renderState = (state: ReactNode | (() => ReactNode)): ReactNode =>
  typeof state === 'function' ? createElement(state) : state;

function Entry({ name, title, states, wide }: GalleryEntry & { name: string }) {
  return (
    <section id={name} className={styles.entry}>
      <h2>
        {title} <code>{name}</code>
      </h2>
      <div className={wide === 'half' ? styles.half : wide ? styles.wide : styles.states}>
        {Object.entries(states).map(([label, state]) => (
          <figure key={label}>
            <figcaption>{label}</figcaption>
            {renderState(state)}
          </figure>
        ))}
      </div>
    </section>
  );
}

const container = document.getElementById('root');
if (container) {
  createRoot(container).render(
    <ThemeProvider defaultTheme={theme}>
      <ExternalLinkConfirmProvider>
        <div className={styles.page}>
          <nav>
            <a href={`?${only ? `only=${only}&` : ''}theme=light`}>浅色</a>
            <a href={`?${only ? `only=${only}&` : ''}theme=dark`}>深色</a>
            {Object.entries(groups).map(([group, members]) => (
              <Fragment key={group}>
                <strong>{group}</strong>
                {members.map(({ name, title }) => (
                  <a
                    key={name}
                    href={`?only=${name}&theme=${theme}`}
                    aria-current={name === only || undefined}
                  >
                    {title}
                  </a>
                ))}
              </Fragment>
            ))}
          </nav>
          <main>
            {visibleEntries.map((entry) => (
              <Entry key={entry.name} {...entry} />
            ))}
          </main>
        </div>
        <ToastComponent config={desktopToastConfig} />
      </ExternalLinkConfirmProvider>
    </ThemeProvider>,
  );
}
