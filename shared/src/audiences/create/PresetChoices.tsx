import { Sparkles, X } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { ControlGroup } from '@/design/controls/group';
import { GeneralSelect } from '@/design/controls/select';
import page from './create.module.css';
import styles from './presets.module.css';
import { EditProfileButton } from './EditProfileButton';
import { resolveAudiencePresetList, type AudiencePreset, type AudiencePresetDraft } from './presets';

export interface PresetChoice {
  presets: readonly AudiencePreset[];
  selected: AudiencePreset;
  /** The conditions of the selected preset that the user has not removed. */
  draft: AudiencePresetDraft;
  appliedPresetId: AudiencePreset['id'] | null;
  canFill: boolean;
  onSelect: (id: AudiencePreset['id']) => void;
  onRemove: (list: keyof AudiencePresetDraft, value: string) => void;
  onFill: () => void;
}

const nameOf = ({ title }: AudiencePreset): string => title?.trim() || '未命名客群';
const CONDITIONS = [
  ['countries', '国家'],
  ['products', '产品'],
  ['companyTypes', '公司类型'],
  ['headcountRanges', '公司规模'],
] as const;

/** The wide layout, beside the form, with the conditions of the selected preset. */
export function PresetList(choice: PresetChoice) {
  const { presets, selected, appliedPresetId, onSelect } = choice;
  const [isExpanded, setExpanded] = useState(false);
  const { visible, hiddenCount } = resolveAudiencePresetList(presets, isExpanded, selected.id);
  return (
    <>
      <ControlGroup role="radiogroup" label="客群方案" className={styles.presets}>
        {visible.map((preset) => {
          const isSelected = preset === selected;
          return (
            <div key={preset.id} className={styles.preset} data-selected={isSelected || undefined}>
              <button
                type="button"
                role="radio"
                aria-checked={isSelected}
                aria-label={nameOf(preset)}
                onClick={() => onSelect(preset.id)}
              >
                <i />
                <b>{nameOf(preset)}</b>
                {isSelected && preset.id === appliedPresetId ? (
                  <span className={page.pill}>已填入右侧</span>
                ) : null}
                {preset.priorityTier ? (
                  <span className={styles.tier} data-level={preset.priorityLevel}>
                    {preset.priorityTier}
                  </span>
                ) : null}
                {isSelected ? (
                  preset.reason && <small>{preset.reason}</small>
                ) : preset.summary ? (
                  <small className="sw-one-line">{preset.summary}</small>
                ) : null}
              </button>
              {isSelected ? <DraftConditions {...choice} /> : null}
            </div>
          );
        })}
      </ControlGroup>
      {hiddenCount || isExpanded ? (
        <button type="button" className={page.link} onClick={() => setExpanded(!isExpanded)}>
          {isExpanded ? '收起部分客群' : `展开更多客群（+${hiddenCount}）`}
        </button>
      ) : null}
      <FillButton {...choice} where="右侧" />
    </>
  );
}

const DraftConditions = ({ draft, onRemove }: PresetChoice) => (
  <div className={styles.draft}>
    <p>
      <Sparkles size={12} aria-hidden />
      不要的条件可先点 × 删掉，再点击下方填入右侧
    </p>
    <dl>
      {CONDITIONS.filter(([list]) => draft[list].length).map(([list, label]) => (
        <div key={list}>
          <dt>{label}</dt>
          <dd>
            {draft[list].map((value) => (
              <span key={value}>
                <span className="sw-one-line">{value}</span>
                <button
                  type="button"
                  aria-label={`移除${label} ${value}`}
                  onClick={() => onRemove(list, value)}
                >
                  <X size={12} aria-hidden />
                </button>
              </span>
            ))}
          </dd>
        </div>
      ))}
    </dl>
  </div>
);

const FillButton = ({ where, ...choice }: PresetChoice & { where: '右侧' | '下方' }) => (
  <Button className={styles.fill} disabled={!choice.canFill} onClick={choice.onFill}>
    {choice.selected.id === choice.appliedPresetId ? '重新' : ''}填入{where}表单
  </Button>
);

/** The medium layout, above the form. */
export const PresetTabs = (choice: PresetChoice) => (
  <>
    <ControlGroup role="radiogroup" label="客群方案" className={styles.tabs}>
      {choice.presets.map((preset) => (
        <button
          key={preset.id}
          type="button"
          role="radio"
          aria-checked={preset === choice.selected}
          className="sw-one-line"
          onClick={() => choice.onSelect(preset.id)}
        >
          {nameOf(preset)}
        </button>
      ))}
    </ControlGroup>
    <div className={styles.below}>
      <p className="sw-one-line">{choice.selected.summary}</p>
      <FillButton {...choice} where="下方" />
    </div>
  </>
);

/** The compact layout, above the form. */
export function PresetPicker({ presets, selected, canFill, onSelect, onFill }: PresetChoice) {
  return (
    <div className={styles.picker}>
      <header>
        <b>企业档案客群（{presets.length}）</b>
        <EditProfileButton />
      </header>
      <div>
        <GeneralSelect
          name="客群方案"
          value={String(selected.id)}
          options={presets.map((preset) => ({ value: String(preset.id), label: nameOf(preset) }))}
          onChange={(value) => {
            const chosen = presets.find(({ id }) => String(id) === value);
            if (chosen) onSelect(chosen.id);
          }}
          placeholder="选择客群方案"
        />
        <Button disabled={!canFill} onClick={onFill}>
          填入
        </Button>
      </div>
      {selected.summary ? <p>{selected.summary}</p> : null}
    </div>
  );
}
