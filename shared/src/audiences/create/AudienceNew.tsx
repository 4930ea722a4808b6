import { ArrowLeft } from 'lucide-react';
import { useRef, useState, type RefObject } from 'react';
import { buildAgentHubUrl, navigateAgentUrl } from '@/agents/address';
import { AGENT_COPY } from '@/agents/model/texts';
import { useAgentContext } from '@/agents/store';
import { useOnLayout } from '@/design/controls/layout-event';
import { useScreenFlag } from '@/design/theme';
import { laterPart } from '@/platform/later-part';
import type { AudienceNewProps } from '../props';
import {
  audienceDraft,
  fillAudienceForm,
  hasDetails,
  hasTypedText,
  missingFieldsOf,
  nameOf,
  undoFill,
} from './audience-form';
import { AudienceKbCard, type PresetLayout } from './AudienceKbCard';
import styles from './create.module.css';
import { ManualForm } from './ManualForm';
import { useAudienceForm, useIsDraftLoaded } from './use-audience-form';
import { useFirstRun } from './use-first-run';
import { useKbPresets } from './use-kb-presets';

const RunConfirm = laterPart(async () => (await import('../dialogs')).AgentRunConfirmModal);

const TWO_COLUMN_MIN_WIDTH = 984;
const PRESET_MOBILE_MAX_WIDTH = 560;
/** The space above and below a sticky card. */
const STICKY_KB_CARD_VIEWPORT_GUARD = 48;

function layoutFor(rowWidth: number, isPhone: boolean): PresetLayout {
  if (isPhone || rowWidth < PRESET_MOBILE_MAX_WIDTH) return 'compact';
  return rowWidth < TWO_COLUMN_MIN_WIDTH ? 'tabs' : 'list';
}

/** Whether the card beside the form can be sticky. A card higher than the page could not be scrolled to its end. */
function useCanStick(page: RefObject<HTMLElement | null>, card: RefObject<HTMLElement | null>): boolean {
  const [fits, setFits] = useState(false);
  const compare = () =>
    setFits(
      (card.current?.offsetHeight ?? 0) <= (page.current?.clientHeight ?? 0) - STICKY_KB_CARD_VIEWPORT_GUARD,
    );
  useOnLayout(page, compare);
  useOnLayout(card, compare);
  return fits;
}

/**
 * Creates an audience, from manual input or a preset, and starts its first run. The form appears once its draft has been
 * loaded.
 */
export const AudienceNew = (props: AudienceNewProps) =>
  useIsDraftLoaded(props.copyFrom) ? <AudienceNewForm key={props.copyFrom?.id} {...props} /> : null;

function AudienceNewForm({ copyFrom, onStarted }: AudienceNewProps) {
  const hasAudiences = useAgentContext((state) => state.agents.length > 0);
  const isPhone = useScreenFlag((screen) => screen.isMobile);
  const windowWidth = useScreenFlag((screen) => screen.width);
  const row = useRef<HTMLDivElement>(null);
  const [rowWidth, setRowWidth] = useState(0);
  useOnLayout(row, ({ nativeEvent }) => setRowWidth(Math.round(nativeEvent.layout.width)));
  // Before the first layout the width is estimated: the window without the sidebar.
  const layout = layoutFor(rowWidth || windowWidth - 196, isPhone);

  const page = useRef<HTMLElement>(null);
  const kbCard = useRef<HTMLDivElement>(null);
  const canStick = useCanStick(page, kbCard);

  const kb = useKbPresets();
  const firstRun = useFirstRun(onStarted);
  const { form, setForm, finish } = useAudienceForm(copyFrom, firstRun.isStarting);
  const [isMoreOpen, setMoreOpen] = useState(hasDetails(form));
  /** `incomplete` shows the missing fields, `confirm` the confirmation of the run. */
  const [step, setStep] = useState<'form' | 'incomplete' | 'confirm'>('form');

  const appliedPreset = kb.presets.find(({ id }) => id === form.presetId);
  const isComplete = !Object.values(missingFieldsOf(form)).includes(true);
  // Undoing a preset can empty required fields while the run is being confirmed.
  if (step === 'confirm' && !isComplete && !firstRun.isStarting) setStep('incomplete');
  return (
    <section ref={page} className={styles.page} aria-label={AGENT_COPY.newTitle}>
      <div className={styles.column}>
        <header className={styles.head}>
          {hasAudiences ? (
            <button type="button" onClick={() => navigateAgentUrl(buildAgentHubUrl())}>
              <ArrowLeft size={16} aria-hidden />
              返回我的客群
            </button>
          ) : null}
          <h1>{AGENT_COPY.newTitle}</h1>
          <p>填 3 项就能开始，约 1 分钟看到第一批客户。找完自动保存为一个客群，下次直接再找。</p>
        </header>
        <div ref={row} className={styles.columns} data-layout={layout}>
          <div ref={kbCard} className={styles.presetColumn} data-sticky={canStick || undefined}>
            <AudienceKbCard
              kb={kb}
              layout={layout}
              appliedPresetId={form.presetId}
              onFill={(preset, draft) => {
                const filled = fillAudienceForm(form, preset, draft);
                setForm(() => filled);
                setMoreOpen(hasDetails(filled));
                setStep('form');
                return hasTypedText(form)
                  ? () => setForm((current) => undoFill(form, filled, current))
                  : undefined;
              }}
            />
          </div>
          <ManualForm
            form={form}
            onChange={(change) => setForm((current) => ({ ...current, ...change }))}
            appliedPreset={appliedPreset}
            isMoreOpen={isMoreOpen}
            onToggleMore={() => setMoreOpen(!isMoreOpen)}
            showsErrors={step === 'incomplete'}
            isStarting={firstRun.isStarting}
            onStart={() => setStep(isComplete ? 'confirm' : 'incomplete')}
          />
        </div>
      </div>
      {step === 'confirm' ? (
        <RunConfirm
          agentName={nameOf(form).trim()}
          submitting={firstRun.isStarting}
          onCancel={() => setStep('form')}
          onConfirm={(choice, _, leadCount) =>
            void firstRun.start(audienceDraft(form, appliedPreset), choice, leadCount, () => {
              finish();
              setStep('form');
            })
          }
        />
      ) : null}
    </section>
  );
}
