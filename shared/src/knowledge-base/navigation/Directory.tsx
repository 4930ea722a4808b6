import { ChevronRight, Folder, FolderOpen } from 'lucide-react';
import { useEffect, useMemo, useRef, useState, type CSSProperties, type ReactNode } from 'react';
import { ControlGroup } from '@/design/controls/group';
import type { KbNavEntry } from '../api/records';
import { openKb } from '../view/navigate';
import { buildKnowledgeBaseTree, findAncestorKeys, type KbDirNode, type KbTreeNode } from '../view/tree';
import styles from './nav.module.css';

interface DirectoryProps {
  nav: readonly KbNavEntry[];
  pagePath: string | null;
}
/** The pages as a tree. Opening a page expands its branch; other folders stay as they are. */
export function Directory({ nav, pagePath }: DirectoryProps) {
  const tree = useMemo(() => buildKnowledgeBaseTree(nav), [nav]);
  const ancestors = useMemo(() => findAncestorKeys(tree, pagePath ?? ''), [tree, pagePath]);
  const [collapsed, setCollapsed] = useState<ReadonlySet<string>>(new Set());
  const [expandedFor, setExpandedFor] = useState(ancestors);
  if (expandedFor !== ancestors) {
    setExpandedFor(ancestors);
    setCollapsed(new Set([...collapsed].filter((key) => !ancestors.includes(key))));
  }
  const toggle = (key: string) => {
    const next = new Set(collapsed);
    if (!next.delete(key)) next.add(key);
    setCollapsed(next);
  };

  const renderNode = (node: KbTreeNode, depth: number): ReactNode => {
    const style = { '--depth': depth } as CSSProperties;
    if (node.kind === 'page')
      return node.hidden ? null : (
        <li key={node.key} style={style}>
          <PageButton
            className={styles['page']}
            title={node.title}
            name={`档案页面 · ${node.title}`}
            path={node.path}
            isCurrent={node.path === pagePath}
          >
            <i aria-hidden />
            <span className="sw-one-line">{node.title}</span>
          </PageButton>
        </li>
      );
    const visibleChildren = node.children.filter(({ hidden }) => !hidden);
    const isOpen = visibleChildren.length > 0 && !collapsed.has(node.key);
    return (
      <li key={node.key} style={style}>
        <div className={styles['folder']} data-ancestor={ancestors.includes(node.key) || undefined}>
          {visibleChildren.length ? (
            <button
              type="button"
              className={styles['toggle']}
              aria-label={`${isOpen ? '收起' : '展开'} ${node.title}`}
              aria-expanded={isOpen}
              onClick={() => toggle(node.key)}
            >
              <ChevronRight size={12} aria-hidden />
            </button>
          ) : (
            <span className={styles['toggle']} />
          )}
          <FolderName node={node} isOpen={isOpen} pagePath={pagePath} />
        </div>
        {isOpen ? <ul>{visibleChildren.map((child) => renderNode(child, depth + 1))}</ul> : null}
      </li>
    );
  };
  return (
    <div className={styles['subList']}>
      <h2>目录</h2>
      {tree.length ? (
        <ControlGroup role="group" label="目录">
          <ul>{tree.map((node) => renderNode(node, 0))}</ul>
        </ControlGroup>
      ) : (
        <p>暂无页面</p>
      )}
    </div>
  );
}

interface FolderNameProps {
  node: KbDirNode;
  isOpen: boolean;
  pagePath: string | null;
}
/** The folder's title, which opens its index page if there is one. */
function FolderName({ node: { title, count, indexPath }, isOpen, pagePath }: FolderNameProps) {
  const Icon = isOpen ? FolderOpen : Folder;
  const content = (
    <>
      <Icon size={13} aria-hidden />
      <span className="sw-one-line">{title}</span>
      {count ? <small>{count}</small> : null}
    </>
  );
  return indexPath ? (
    <PageButton
      className={styles['title']}
      title={title}
      name={`档案目录 · ${title}`}
      path={indexPath}
      isCurrent={indexPath === pagePath}
    >
      {content}
    </PageButton>
  ) : (
    <span className={styles['title']} title={title}>
      {content}
    </span>
  );
}

interface PageButtonProps {
  className: string | undefined;
  title: string;
  name: string;
  path: string;
  isCurrent: boolean;
  children: ReactNode;
}
function PageButton({ className, title, name, path, isCurrent, children }: PageButtonProps) {
  const button = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    if (isCurrent) button.current?.scrollIntoView?.({ block: 'nearest' });
  }, [isCurrent]);
  return (
    <button
      ref={button}
      type="button"
      className={className}
      title={title}
      aria-label={name}
      aria-current={isCurrent || undefined}
      onClick={() => openKb({ view: 'wiki', pagePath: path }, 'push')}
    >
      {children}
    </button>
  );
}
