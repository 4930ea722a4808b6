import { CirclePlus, Search } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { IconButton } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { ControlGroup } from '@/design/controls/group';
import { LoadFailure } from '@/design/controls/loading';
import { classes } from '@/design/controls/style';
import styles from './panel.module.css';

interface AgentsPanelProps {
  label: string;
  title: string;
  /** The name of an entry, such as "客群", for the labels of the buttons. */
  noun: string;
  query: string;
  onQueryChange: (query: string) => void;
  onAdd: () => void;
  /** Loading the list failed; older rows stay visible. */
  hasFailed: boolean;
  onRetry: () => void;
  className?: string | undefined;
  children: ReactNode;
}

/** The frame of a sidebar list of agents, with search and "new" buttons. */
export function AgentsPanel(props: AgentsPanelProps) {
  const { label, title, noun, query, onQueryChange, onAdd, hasFailed, onRetry, className, children } = props;
  const [isSearching, setSearching] = useState(false);
  return (
    <nav className={classes(styles.panel, className)} aria-label={label}>
      <div className={styles.head}>
        <h2>{title}</h2>
        <IconButton
          Icon={Search}
          label={`搜索${noun}`}
          aria-expanded={isSearching}
          onClick={() => setSearching(!isSearching)}
        />
        <IconButton Icon={CirclePlus} label={`新建${noun}`} onClick={onAdd} />
      </div>
      {isSearching ? (
        <GeneralSearchInput
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the row was opened to type in it
          autoFocus
          value={query}
          onChangeText={onQueryChange}
          placeholder={`搜索${noun}...`}
        />
      ) : null}
      {hasFailed ? <LoadFailure text={`${noun}列表加载失败`} onRetry={onRetry} /> : null}
      {children}
    </nav>
  );
}

/** A list whose entries can be reached with the arrow keys. */
export const PanelList = ({ label, children }: { label: string; children: ReactNode }) => (
  <ControlGroup role="group" label={label} className={styles.list}>
    {children}
  </ControlGroup>
);
export const PanelNote = ({ children }: { children: string }) => <p className={styles.note}>{children}</p>;
