import { ArrowRight, Folders } from 'lucide-react';
import { useState } from 'react';
import { GeneralFormField } from '@/design/controls/field';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import { formatCount } from '@/platform/format-count';
import { FlowCard } from '../flow/FlowCard';
import { FlowPreview, FlowArrow } from '../flow/FlowPreview';
import { ChoiceChips } from '../parts/ChoiceChips';
import { HelpBox } from './HelpBox';
import { OutreachFormSection } from './OutreachFormSection';
import { OutreachProspectPreviewModal } from './OutreachProspectPreviewModal';
import { OutreachSeaEmptyHint } from './prospects/OutreachSeaEmptyHint';
import { OutreachSeaGroupAddProspectsModal } from './prospects/OutreachSeaGroupAddProspectsModal';
import { OutreachSeaGroupChipSelector } from './prospects/OutreachSeaGroupChipSelector';
import styles from './prospects/prospects.module.css';
import type { OutreachProspectListSectionProps } from './props';

const ALL_PROSPECTS = [{ value: 'all', label: '全部潜客（默认）' }];
const formatRowCount = (count: number | null) => (count === null ? null : `共 ${formatCount(count)} 条`);

function helperTextOf({ pickedCount, allowAllProspects }: OutreachProspectListSectionProps): string {
  if (pickedCount) return `现在只触达你选定的 ${pickedCount} 家潜客；点「全部潜客」或公海分组即改为该范围。`;
  return allowAllProspects
    ? '默认覆盖全部活跃潜客；也可点选特定公海分组进一步限定范围。'
    : '选择一个潜客列表的公海分组作为待触达客户的来源，默认使用「默认公海」分组。';
}

/** The groups to choose from, or why there are none. */
function GroupChoice(props: OutreachProspectListSectionProps) {
  const { seaGroups, selectedSeaGroupIds, readOnly = false, allowAllProspects, pickedCount } = props;
  if (props.seaGroupsLoading) return <Spinner />;
  if (props.onRetrySeaGroups && !seaGroups.length)
    return <LoadFailure text="公海分组加载失败" onRetry={props.onRetrySeaGroups} />;
  if (!seaGroups.length && !allowAllProspects)
    return <p className={styles.none}>暂无公海分组，请先打开潜客列表以创建默认公海</p>;
  return (
    <div className={styles.choices}>
      {allowAllProspects ? (
        <ChoiceChips
          tall
          label="全部潜客"
          choices={ALL_PROSPECTS}
          chosen={selectedSeaGroupIds.length || pickedCount ? [] : ['all']}
          disabled={readOnly}
          onPress={() => props.onSelectAllProspects?.()}
        />
      ) : null}
      {seaGroups.length ? (
        <OutreachSeaGroupChipSelector
          groups={seaGroups}
          selectedIds={selectedSeaGroupIds}
          disabled={readOnly}
          onSelect={props.onToggleSeaGroup}
        />
      ) : null}
    </div>
  );
}

/** Selects the group from which an assistant takes its companies. */
export function OutreachProspectListSection(props: OutreachProspectListSectionProps) {
  const { seaGroups, selectedSeaGroupIds, prospectTotal, selectedSeaGroupTotal, onGoAcquire } = props;
  const { readOnly = false, hasError = false, addProspectsSignal = 0 } = props;
  const [isAdding, setAdding] = useState(false);
  const [previewed, setPreviewed] = useState<'all' | 'group' | null>(null);
  const selectedGroups = seaGroups.filter(({ id }) => selectedSeaGroupIds.includes(id));
  // Only one can be selected here, but stored settings may contain several.
  const primaryGroup = selectedGroups[0];
  const title = selectedGroups.map(({ name }) => name).join('、') || '公海分组';

  // Each new signal opens the dialog once, but not before a group is selected.
  const [handledSignal, setHandledSignal] = useState(0);
  if (addProspectsSignal && addProspectsSignal !== handledSignal && !readOnly && primaryGroup) {
    setHandledSignal(addProspectsSignal);
    setAdding(true);
  }

  return (
    <>
      <OutreachFormSection step={props.stepNumber ?? 2} title="公海分组" hasError={hasError}>
        <GeneralFormField
          label="公海分组"
          required={!props.allowAllProspects}
          readOnly={readOnly}
          hasError={hasError}
          helperText={helperTextOf(props)}
        >
          <GroupChoice {...props} />
        </GeneralFormField>
        <HelpBox
          Icon={Folders}
          title="为什么有公海分组？"
          action="管理分组"
          onPress={props.onManageSeaGroups}
        >
          <p>
            如果你需要对多个助手做细致的客户公海划分，请到潜客列表中管理你的公海分组，并将潜客移动到对应分组下。
          </p>
          <p>如果不需要分组，使用默认公海即可。</p>
        </HelpBox>
        {props.hideFlowPreview ? null : (
          <FlowPreview title="流程预览">
            <FlowCard
              title="潜客列表"
              caption="全部潜客线索"
              count={formatRowCount(prospectTotal)}
              label="预览全部潜客"
              onPress={() => setPreviewed('all')}
              bubble={
                prospectTotal === 0 && onGoAcquire ? (
                  <OutreachSeaEmptyHint
                    text="潜客列表为空"
                    actionText="去获客"
                    accessibilityLabel="去获客挖掘潜客"
                    width={188}
                    onAction={onGoAcquire}
                  />
                ) : null
              }
            />
            <FlowArrow
              action={{
                label: '选择并添加',
                Icon: ArrowRight,
                disabled: readOnly || !primaryGroup,
                onPress: () => setAdding(true),
              }}
            />
            <FlowCard
              title={title}
              caption="多个助手共享"
              tone="brand"
              picture="group"
              count={formatRowCount(selectedSeaGroupTotal)}
              label={`预览${title}潜客`}
              disabled={!primaryGroup}
              onPress={() => setPreviewed('group')}
              bubble={
                selectedSeaGroupTotal === 0 ? <OutreachSeaEmptyHint onAction={() => setAdding(true)} /> : null
              }
            />
          </FlowPreview>
        )}
      </OutreachFormSection>
      <OutreachSeaGroupAddProspectsModal
        visible={isAdding}
        seaGroups={seaGroups}
        initialSeaGroupId={primaryGroup?.id ?? null}
        onClose={() => setAdding(false)}
        onAdded={props.onSeaGroupMembersChanged}
      />
      {previewed ? (
        <OutreachProspectPreviewModal
          title={previewed === 'group' ? title : '潜客列表'}
          seaGroupId={previewed === 'group' ? primaryGroup?.id : null}
          onClose={() => setPreviewed(null)}
        />
      ) : null}
    </>
  );
}
