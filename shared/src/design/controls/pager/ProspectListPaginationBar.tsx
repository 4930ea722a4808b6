import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { formatCount } from '@/platform/format-count';
import { useIsPhone } from '../../theme/screen-info';
import { Button } from '../button';
import { GeneralInput } from '../input';
import { buildPageTokens, parsePageNumber } from './page-tokens';
import styles from './pager.module.css';

export interface ProspectListPaginationBarProps {
  /** Starts at 1. */
  page: number;
  totalPages: number;
  totalCount: number;
  loading?: boolean;
  onPageChange: (page: number) => unknown;
  /** Shows the short form; by default on phones and in narrow windows. */
  forceCompact?: boolean | undefined;
}

/** Pagination for any list. */
export function ProspectListPaginationBar(props: ProspectListPaginationBarProps) {
  const { page, totalPages, totalCount, loading = false, onPageChange, forceCompact } = props;
  const isPhone = useIsPhone();
  const shared = { loading, onPageChange };
  const previous = (
    <PageButton {...shared} name="上一页" to={page - 1} isOff={page <= 1}>
      <ChevronLeft size={16} aria-hidden />
    </PageButton>
  );
  const next = (
    <PageButton {...shared} name="下一页" to={page + 1} isOff={page >= totalPages}>
      <ChevronRight size={16} aria-hidden />
    </PageButton>
  );
  if (forceCompact ?? isPhone)
    return (
      <nav className={styles.compact} aria-label="分页">
        <div className={styles.pages}>
          {previous}
          <span aria-live="polite">{`${page} / ${totalPages}`}</span>
          {next}
        </div>
        <span className={styles.count}>{`共 ${formatCount(totalCount)} 条`}</span>
      </nav>
    );
  return (
    <nav className={styles.pager} aria-label="分页">
      <div className={styles.pages}>
        {previous}
        {buildPageTokens(page, totalPages).map((token, index) =>
          token === 'ellipsis' ? (
            <span key={`gap ${index}`} className={styles.gap}>
              …
            </span>
          ) : (
            <PageButton key={token} {...shared} name={`第 ${token} 页`} to={token} isCurrent={token === page}>
              {token}
            </PageButton>
          ),
        )}
        {next}
      </div>
      <span aria-live="polite">{`共 ${formatCount(totalCount)} 条，第 ${page} / ${totalPages} 页`}</span>
      <Jump {...{ page, totalPages, loading, onPageChange }} />
    </nav>
  );
}

interface PageButtonProps {
  name: string;
  to: number;
  isOff?: boolean;
  /** Set only for page numbers, not for the arrows. */
  isCurrent?: boolean;
  loading: boolean;
  onPageChange: (page: number) => unknown;
  children: ReactNode;
}

/** Uses `aria-disabled` instead of `disabled`, to keep the focus for keyboard users while a page loads. */
function PageButton({ name, to, isOff, isCurrent, loading, onPageChange, children }: PageButtonProps) {
  const isDisabled = loading || isOff || isCurrent;
  return (
    <button
      type="button"
      className={isCurrent === undefined ? styles.arrow : styles.page}
      aria-label={name}
      aria-current={isCurrent ? 'page' : undefined}
      aria-disabled={isDisabled || undefined}
      onClick={() => (isDisabled ? undefined : onPageChange(to))}
    >
      {children}
    </button>
  );
}

function Jump({
  page,
  totalPages,
  loading,
  onPageChange,
}: Pick<ProspectListPaginationBarProps, 'page' | 'totalPages' | 'loading' | 'onPageChange'>) {
  const [typed, setTyped] = useState({ text: String(page), page });
  // A page change replaces the typed text.
  if (typed.page !== page) setTyped({ text: String(page), page });
  const setText = (text: string) => setTyped({ text, page });
  const isOff = loading || totalPages <= 1;
  const jump = () => {
    if (isOff) return;
    const target = parsePageNumber(typed.text, totalPages) ?? page;
    setText(String(target));
    if (target !== page) onPageChange(target);
  };
  return (
    <div className={styles.jump}>
      跳至
      <GeneralInput
        value={typed.text}
        onChangeText={setText}
        onSubmitEditing={jump}
        placeholder="页"
        accessibilityLabel="页码"
        keyboardType="numeric"
        showLimitLength={false}
        center
        height={40}
        paddingVertical={0}
        paddingHorizontal={4}
        fontSize={14}
        backgroundColor="bg_1"
        borderColor="var(--c-border-1)"
        borderRadius={8}
        style={{ width: 56 }}
      />
      页
      <Button className={styles.go} disabled={isOff} onClick={jump}>
        跳转
      </Button>
    </div>
  );
}
