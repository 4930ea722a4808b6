import { BookOpen, FileUp, Rocket, Sparkles } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import { showGlobalToast } from '@/design/theme';
import page from './create.module.css';
import styles from './kb-card.module.css';
import { EditProfileButton, openKnowledgeBase } from './EditProfileButton';
import {
  buildAudiencePresetDraft,
  formatPresetMonthDay,
  hasAudiencePresetDraftContent,
  removeAudiencePresetDraftValue,
  type AudiencePreset,
  type AudiencePresetDraft,
} from './presets';
import { PresetList, PresetPicker, PresetTabs, type PresetChoice } from './PresetChoices';
import type { KbPresets } from './use-kb-presets';

/** `list` is beside the form, `tabs` and `compact` are above it. */
export type PresetLayout = 'list' | 'tabs' | 'compact';

interface Props {
  kb: KbPresets;
  layout: PresetLayout;
  /** The preset that was last applied. */
  appliedPresetId: AudiencePreset['id'] | null;
  /** Applies a preset; returns an undo function if it has replaced typed text. */
  onFill: (preset: AudiencePreset, draft: AudiencePresetDraft) => (() => void) | undefined;
}

/** Shows presets from the user's knowledge base, or how to build one. */
export function AudienceKbCard(props: Props) {
  const { kb, layout } = props;
  const isReady = kb.kbState === 'ready';
  const day = formatPresetMonthDay(kb.updatedAt);
  return (
    <section className={page.card} aria-labelledby="audience-from-kb">
      <header className={page.cardHead}>
        <div>
          <BookOpen size={18} aria-hidden />
          <h2 id="audience-from-kb">用企业档案获客</h2>
          {isReady && kb.presets.length ? (
            <span className={page.pill}>已匹配 {kb.presets.length} 个客群</span>
          ) : null}
          {isReady && layout !== 'compact' ? <EditProfileButton /> : null}
        </div>
        <p>
          {isReady
            ? `澜策已按你的理想客户画像提炼出几条客群方案，挑一条确认后带入${layout === 'list' ? '右侧' : '下方'}表单`
            : '把公司介绍、产品资料交给澜策，它会理解你卖什么、卖给谁，自动生成获客条件，找得更准'}
        </p>
      </header>
      {isReady ? (
        <>
          <p className={styles.source}>
            <BookOpen size={14} aria-hidden />
            <span className="sw-one-line">
              {kb.title}
              {day ? ` · 理想客户画像更新于 ${day}` : ''}
            </span>
          </p>
          <Presets {...props} />
        </>
      ) : (
        <WithoutPresets kb={kb} />
      )}
    </section>
  );
}

const Waiting = ({ text }: { text: string }) => (
  <p className={styles.waiting} role="status">
    <Spinner size={16} />
    {text}
  </p>
);

const STEPS = [
  { Icon: FileUp, title: '上传资料', text: '公司介绍、产品手册、报价单都可以' },
  { Icon: Sparkles, title: '澜策自动整理', text: '提炼产品、优势和目标客户画像' },
  { Icon: Rocket, title: '一键获客', text: '获客条件自动填好，直接开始找' },
];

function WithoutPresets({ kb }: { kb: KbPresets }) {
  if (kb.kbState === undefined)
    return kb.hasKbFailed ? (
      <LoadFailure fills text="企业档案读取失败" onRetry={kb.retryKb} />
    ) : (
      <Waiting text="正在读取企业档案…" />
    );
  const isBuilding = kb.kbState === 'building';
  return (
    <>
      <ol className={styles.steps}>
        {STEPS.map(({ Icon, title, text }) => (
          <li key={title}>
            <i>
              <Icon size={18} aria-hidden />
            </i>
            <b>{title}</b>
            <span>{text}</span>
          </li>
        ))}
      </ol>
      <Button className={styles.wide} onClick={openKnowledgeBase}>
        {isBuilding ? '查看建档进度' : '建立企业档案'}
      </Button>
      <p className={styles.note}>
        {isBuilding ? '企业档案正在整理，完成后可一键带入' : '约 3 分钟 · 建好后每次找客都能一键带入'}
      </p>
    </>
  );
}

const Message = ({ text, children }: { text: string; children?: ReactNode }) => (
  <div className={styles.message} role="status">
    <p>{text}</p>
    <div>
      {children}
      <Button size="small" tone="quiet" onClick={openKnowledgeBase}>
        前往企业档案 ›
      </Button>
    </div>
  </div>
);

function Presets({ kb, layout, appliedPresetId, onFill }: Props) {
  const { presets, status } = kb;
  const [chosenId, setChosenId] = useState<AudiencePreset['id'] | null>(null);
  // Removed values stay removed until another preset is selected.
  const [edited, setEdited] = useState<{ id: AudiencePreset['id']; draft: AudiencePresetDraft } | null>(null);
  const selected = presets.find(({ id }) => id === chosenId) ?? presets[0];

  const retryButton = (
    <Button size="small" onClick={() => void kb.retryPresets()}>
      重试
    </Button>
  );
  // After a failed reload, the earlier presets can still be used.
  const isUsable = selected && !kb.isGenerating;
  if (kb.error && !isUsable) return <Message text={kb.error}>{retryButton}</Message>;
  if (kb.isGenerating) return <Waiting text="正在从理想客户画像提炼客群方案…" />;
  if (kb.isLoading) return <Waiting text="正在读取企业档案…" />;
  if (!selected) {
    if (status === 'failed') return <Message text="客群方案提炼失败，请稍后重试">{retryButton}</Message>;
    return (
      <Message
        text={
          status === 'not_ready'
            ? '企业档案里还没有理想客户画像，先补一份再来'
            : '企业档案里还没提炼出可用客群，补一份理想客户画像再来'
        }
      />
    );
  }
  const draft = edited?.id === selected.id ? edited.draft : buildAudiencePresetDraft(selected);
  const choice: PresetChoice = {
    presets,
    selected,
    draft,
    appliedPresetId,
    canFill: hasAudiencePresetDraftContent(draft),
    onSelect(id) {
      if (id === selected.id) return;
      setChosenId(id);
      setEdited(null);
    },
    onRemove: (list, value) =>
      setEdited({ id: selected.id, draft: removeAudiencePresetDraftValue(draft, list, value) }),
    onFill() {
      const undo = onFill(selected, draft);
      const successText = `已填入「${selected.title?.trim() || '未命名客群'}」，可以自由增删改`;
      showGlobalToast(successText, 'success', undefined, undo && { label: '撤销', onPress: undo });
    },
  };
  if (layout === 'compact') return <PresetPicker {...choice} />;
  return layout === 'tabs' ? <PresetTabs {...choice} /> : <PresetList {...choice} />;
}
