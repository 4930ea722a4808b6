import { useRef, type ReactNode } from 'react';
import { laterPart } from '@/platform/later-part';
import { useCrossPlatformEvent } from '@/platform/events';
import type { WindowFlags } from '../window/model/flags';
import type { CasePreviewItem } from '../window/slots';
import { EmptyVostrelHeaderRow } from './EmptyVostrelHeaderRow';
import styles from './landing.module.css';
import { PromoStrip } from './slots';
import { endsInExplore } from './snap';
import { FloatingComposer, useDock } from './use-dock';
// With the first screen's styles: the part that needs them then waits for one file less.
import './prompts/quick-prompts.module.css';

const QuickPrompts = laterPart(
  async () => (await import('./prompts/PrebuiltPromptButtons')).PrebuiltPromptButtons,
  {
    leavesGap: true,
  },
);
const ExploreSection = laterPart(
  async () => (await import('./explore/ChatEmptyCaseSection')).ChatEmptyCaseSection,
);

interface LandingProps {
  chatId: number;
  isPhone: boolean;
  isEmbedded: boolean;
  isOrgMember: boolean;
  promotions: WindowFlags['promotions'];
  /** To be placed once; null where nothing can be written here. */
  composer: ReactNode;
  onCasePress(item: CasePreviewItem): void;
  onUrlPreview(link: { url: string; title: string }): void;
}

/**
 * Greets in a chat that has no message yet. The composer stands under the greeting; whoever scrolls on to the examples
 * takes it along at the lower edge. Greeting and composer are there at once, everything else comes into room that is
 * kept for it.
 */
export function Landing(props: LandingProps) {
  const { chatId, isPhone, isEmbedded, isOrgMember, promotions, composer, onCasePress, onUrlPreview } = props;
  const area = useRef<HTMLDivElement>(null);
  const slot = useRef<HTMLDivElement>(null);
  const examples = useRef<HTMLDivElement>(null);
  const dock = useDock(area, slot, composer !== null);

  const showExamples = () => examples.current?.scrollIntoView({ behavior: 'smooth' });
  useCrossPlatformEvent('setPrebuildPrompt', (request) => {
    // A composer that floats is in view already.
    if (request?.revealComposer && !dock.isFloating) area.current?.scrollTo({ top: 0, behavior: 'smooth' });
  });

  return (
    <div className={styles.landing} data-phone={isPhone || undefined}>
      <div
        ref={area}
        className={styles.area}
        onScrollEnd={() => {
          const { current: view } = area;
          if (view && examples.current && endsInExplore(view.scrollTop, examples.current.offsetTop))
            showExamples();
        }}
      >
        <div className={styles.first}>
          <div className={styles.intro}>
            <div className={styles.greeting}>
              <EmptyVostrelHeaderRow isOrgMember={isOrgMember} />
              <p>今天可以帮你做点什么？你可以尝试问我：</p>
            </div>
            <div className={styles.prompts}>
              <QuickPrompts selectedConversationId={chatId} onUrlPreview={onUrlPreview} />
            </div>
          </div>
          {composer ? (
            <div ref={slot} className={styles.slot} data-composer-slot style={{ minHeight: dock.room }}>
              <span className={styles.sight} />
              <span className={styles.sight} data-below-banner />
              {dock.isFloating ? null : composer}
            </div>
          ) : null}
        </div>
        {isPhone ? <PromoStrip promotions={promotions} /> : null}
        <div ref={examples} className={styles.examples}>
          <ExploreSection
            isMobile={isPhone}
            onCasePress={onCasePress}
            onUrlPreview={onUrlPreview}
            onExplorePress={isPhone ? undefined : showExamples}
          />
        </div>
      </div>
      {dock.isFloating ? (
        <FloatingComposer dock={dock} isEmbedded={isEmbedded}>
          {composer}
        </FloatingComposer>
      ) : null}
    </div>
  );
}
