/*
 * Tells the user that a search found nothing and asks for feedback on the gap. A narrowed scope
 * also gets a button that returns to the full search, while the full scope only gets advice on
 * wording.
 */
import { useState } from 'react';
import { InlineFeedbackPrompt } from '@/feedback/InlineFeedbackPrompt';
import { KbButton, KbStateCard } from '../kit';
import { SEARCH_SCOPES, type SearchScope } from './hits';

interface KbSearchGapProps {
  query: string;
  scope: SearchScope;
  onSearchAll: () => void;
}
/** Shown without results: suggestions, and a question whether the knowledge base lacks the content. */
export function KbSearchGap({ query, scope, onSearchAll }: KbSearchGapProps) {
  // The UTC date, such as 2024-05-01, is taken once on mounting, so the dedupe key stays the same
  // past midnight. The key holds no query and is therefore equal for every search of that day.
  const [day] = useState(() => new Date().toISOString().slice(0, 10));
  // Only the text for a narrowed scope uses the label.
  const label = SEARCH_SCOPES.find(({ key }) => key === scope)?.label;
  return (
    <>
      {scope === 'all' ? (
        <KbStateCard
          icon="search"
          title="没有找到相关内容"
          description="换个说法，或者缩短关键词再试一次。搜索只覆盖当前企业的企业档案。"
        />
      ) : (
        <KbStateCard
          icon="search"
          title="当前范围内没有结果"
          description={`当前范围「${label}」没有匹配内容，可以切回「全部」再试一次。搜索只覆盖当前企业的企业档案。`}
          actions={<KbButton label="搜索全部" onPress={onSearchAll} />}
        />
      )}
      <InlineFeedbackPrompt
        scene="kb_search_gap"
        source="kb_search_gap"
        question="这次没搜到，是企业档案还缺这类内容吗？"
        subjectId={query}
        context={{ query, scope }}
        dedupeKey={`kb_search_gap_${day}`}
        requireKbReady
        options={[
          { key: 'missing', label: '缺这份资料', rating: 3, tags: ['missing_content'] },
          { key: 'wrong', label: '内容不准确', rating: 2, tags: ['search_relevance'] },
          { key: 'other', label: '搜索没搜准', rating: 1, tags: ['other'] },
        ]}
      />
    </>
  );
}
