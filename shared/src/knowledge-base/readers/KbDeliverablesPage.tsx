/*
 * Renders a card for each entry of DELIVERABLE_META and, below the cards, the document whose slug
 * matches the prop, or a card asking the user to choose one. The choice is not stored here: a
 * click calls onOpenDeliverable, and the new slug has to come back as a prop. The open document is
 * read with useKbPage and handed to KbArticle as text or null. While it is null, the placeholder
 * tells an empty document, a failed read and a running one apart.
 */
import { ControlGroup } from '@/design/controls/group';
import { LoadFailure } from '@/design/controls/loading';
import { KB_ICON_SIZE, KbButton, KbIcon, KbPageHead, KbSkeleton, KbStateCard, KbStateInline } from '../kit';
import { fmtCount, fmtMonthDay } from '../kit/text-formats';
import { stripLeadingTitle, visibleMarkdownLength } from '../markdown/measures';
import { KbVersionHistory } from '../shared-parts';
import { DELIVERABLE_META, findDeliverable } from '../view/entries';
import { KbArticle } from './KbArticle';
import type { KbDeliverablesPageProps } from './props';
import styles from './readers.module.css';
import { useKbPage } from './use-kb-page';

type Meta = (typeof DELIVERABLE_META)[number];

/** The three business documents and the open one. */
export function KbDeliverablesPage(props: KbDeliverablesPageProps) {
  const { items, slug, onOpenDeliverable } = props;
  // A slug that matches no entry gives undefined just as null does, so both end in the card that
  // asks for a choice.
  const open = DELIVERABLE_META.find((meta) => meta.slug === slug);
  return (
    <>
      <KbPageHead
        eyebrow="业务档案"
        title="可以直接拿去用的三份结论"
        subtitle="澜策把企业档案里的内容整理成三份业务文档。它们会随企业档案更新而重写，不需要你手动维护。"
      />
      <ControlGroup role="group" label="业务档案" className={styles['documents']}>
        {DELIVERABLE_META.map((meta) => {
          // The cards come from DELIVERABLE_META, not from items, so a document without an item
          // still has a card that can be opened, marked 未生成. An item without a date shows just its
          // usage.
          const item = findDeliverable(items, meta.kind);
          const date = item?.updatedAt ? ` · 更新于 ${fmtMonthDay(item.updatedAt)}` : '';
          return (
            <button
              key={meta.slug}
              type="button"
              aria-label={meta.label}
              aria-current={meta === open || undefined}
              onClick={() => onOpenDeliverable(meta.slug)}
            >
              <span className={styles['documentIcon']}>
                <KbIcon name={meta.icon} size={KB_ICON_SIZE.md} />
              </span>
              <span>
                <strong>{meta.label}</strong>
                <small>
                  {meta.usage}
                  {item ? date : ' · 未生成'}
                </small>
              </span>
            </button>
          );
        })}
      </ControlGroup>
      {open ? (
        <OpenDocument
          key={open.slug}
          {...props}
          meta={open}
          updatedAt={findDeliverable(items, open.kind)?.updatedAt}
        />
      ) : (
        <KbStateCard
          icon="file"
          title="选择一份档案开始阅读"
          description="公司画像、理想客户画像、客户触达策略三份都在上方的档案卡片中。"
        />
      )}
    </>
  );
}

/**
 * Mounted with the slug as key, so another document gets a new instance: KbArticle starts at the
 * top again, and useKbPage takes the current refreshToken as its starting value instead of
 * reloading because of it.
 */
function OpenDocument(props: KbDeliverablesPageProps & { meta: Meta; updatedAt: string | null | undefined }) {
  const { meta, updatedAt, company, refreshToken, onBack } = props;
  const path = `/deliverables/${meta.slug}.md`;
  const { data, failure, retry } = useKbPage(path, refreshToken);
  // Without data this stays undefined; a loaded document whose content and markdown are both empty
  // gives ''. The placeholder below needs the difference, since only '' means that the document
  // was read and has no body.
  const text = data && (data.content || data.markdown || '');
  // Parts that are unknown are falsy and get filtered out before joining, so without a date and a
  // text only the first fact remains and no stray separator appears.
  const facts = [
    '基于当前企业档案生成',
    updatedAt && `更新于 ${fmtMonthDay(updatedAt)}`,
    text && `约 ${fmtCount(visibleMarkdownLength(stripLeadingTitle(text)))} 字符`,
  ];
  // Both undefined and '' become null here, which makes KbArticle show the placeholder. The notice
  // with onRetry needs old data next to a failure; if the first read fails there is no data, and
  // the placeholder offers the retry instead. Restoring a version calls retry directly, so it does
  // not depend on a new refreshToken.
  return (
    <KbArticle
      {...props}
      path={path}
      text={text || null}
      assetUrls={data?.assetUrls}
      onRetry={data && failure ? retry : undefined}
      header={
        <header className={styles['head']}>
          <div>
            <h2>{`${company} ${meta.label}`}</h2>
            <p className={styles['facts']}>{facts.filter(Boolean).join(' · ')}</p>
          </div>
          <div className={styles['actions']}>
            <KbVersionHistory path={path} onRestored={() => void retry()} />
            <KbButton small label="返回档案列表" onPress={onBack} />
          </div>
        </header>
      }
      placeholder={
        <Placeholder
          name={meta.label}
          isEmpty={text === '' || failure?.status === 404}
          hasFailed={failure !== null}
          retry={retry}
        />
      }
      notes={
        <div className={styles['howTo']}>
          <h2>这份档案怎么用</h2>
          <ul>
            {meta.howTo.map((line) => (
              <li key={line}>{line}</li>
            ))}
          </ul>
          <p>档案由澜策根据当前企业档案自动生成。内容有冲突时，以页面正文标注的来源为准。</p>
        </div>
      }
    />
  );
}

interface PlaceholderProps {
  name: string;
  /**
   * True for an empty text and also for a 404, where useKbPage returns no data at all.
   */
  isEmpty: boolean;
  hasFailed: boolean;
  retry: () => unknown;
}
/** Suggests a new build if the document is missing or empty; other failures offer a retry. */
function Placeholder({ name, isEmpty, hasFailed, retry }: PlaceholderProps) {
  // Has to be checked before hasFailed: a 404 sets both flags, and in the other order it would
  // offer a retry instead of the hint about a build.
  if (isEmpty)
    return (
      <KbStateInline title="这份档案还没有正文" description="完成一次全站构建后，这份档案会重新生成。" />
    );
  if (hasFailed) return <LoadFailure fills text={`${name}加载失败`} onRetry={retry} />;
  return (
    <div role="status" aria-label={`正在读取${name}`}>
      <KbSkeleton variant="block" />
    </div>
  );
}
