/*
 * Lists the sources of a page in a section that is open at first and can be collapsed, with the
 * count visible in both states. Each row derives a name, a host and a web address from its record,
 * with fallbacks for missing fields.
 */
import { useState } from 'react';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import type { KbSourceRow } from '../api/records';
import { KbButton, KbIcon } from '../kit';
import { hostOf } from '../kit/text-formats';
import styles from './readers.module.css';

/** The sources of a page. */
export function PageSources({ sources }: { sources: readonly KbSourceRow[] }) {
  const [isOpen, setOpen] = useState(true);
  return (
    <section className={styles['sources']} aria-label="出处">
      <button type="button" aria-label="出处" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        <strong>出处</strong>
        <span>{sources.length}</span>
        <KbIcon name={isOpen ? 'chevron-up' : 'chevron-down'} size={16} />
      </button>
      {isOpen ? (
        <ul>
          {sources.map((source, index) => (
            // The same source can be listed twice.
            <Source key={index} source={source} />
          ))}
        </ul>
      ) : null}
    </section>
  );
}

function Source({ source: { title, origin, domain } }: { source: KbSourceRow }) {
  const openExternalUrl = useOpenExternalUrl();
  // Only an origin that starts with http or https, in upper or lower case, can be opened. Anything
  // else, such as a plain file name or no origin, gives null, and the row says that there is no
  // link.
  const address = /^https?:\/\//i.test(origin ?? '') ? origin : null;
  // The stored domain takes precedence over the host of the address. If neither exists, '' hides
  // the small line and the tile falls back to 源.
  const host = domain || hostOf(address) || '';
  const name = title || host || '来源';
  return (
    <li>
      <span className={styles['tile']} aria-hidden>
        {host.slice(0, 1).toUpperCase() || '源'}
      </span>
      <span className={styles['source']}>
        <span className="sw-one-line" title={name}>
          {name}
        </span>
        {host ? <small className="sw-one-line">{host}</small> : null}
      </span>
      {address ? (
        <KbButton
          small
          variant="ghost"
          label="打开原文"
          icon="arrow-up-right"
          iconPosition="right"
          accessibilityLabel={`打开原文 ${title || host}`}
          onPress={() => openExternalUrl(address)}
        />
      ) : (
        <small>无原文链接</small>
      )}
    </li>
  );
}
