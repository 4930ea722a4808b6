import { afterEach, beforeEach, vi } from 'vitest';
import { createAuthStore } from '@/core/auth/auth-store';
import { Toast } from '@/platform/toast';
import { agents } from '../../../../../../service/agents/seed';
import type { Fault } from '../../../../../../service/core/faults';
import { testService } from '../../../../../../service/testing';
import { createQuickStart, type QuickStart } from '../create-quick-start';
import { persistQuickStart } from '../persist-quick-start';
import type { QuickStartProps } from '../state';

const PATH = '/outreach/agents/quick-start';
export const userData = { mailboxes: [], tier: { limit: 30, label: '高级' } };

/** Opens quick starts against a local service. Call it at the top of a test file. */
export function testQuickStart() {
  const service = testService({ as: 'complete' });
  const notice = vi.spyOn(Toast, 'show');
  const auth = createAuthStore();
  auth.setState({ authData: { userId: 'ann', accessToken: '', refreshToken: '', expiresAt: new Date() } });
  const stops: (() => void)[] = [];
  beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
  afterEach(() => {
    notice.mockClear();
    stopAll();
  });
  const stopAll = () => stops.splice(0).forEach((stop) => stop());

  const created = () => service.world.get(agents).filter(({ name }) => name === '北欧照明');
  const submitted = () => service.sent(`POST ${PATH}`);
  const failSubmissions = (fault: Partial<Fault>) => service.faults.add({ path: PATH, ...fault });
  const respondToGeneration = (data: object) =>
    service.faults.add({ path: '/outreach/agents/config:generate/status', body: { data }, times: 1 });

  /** Opens a quick start without stored drafts. */
  function open() {
    const props = {
      userData,
      layout: 'split',
      isMounted: true,
      isSignedOut: () => false,
      showField: vi.fn(),
      discard: vi.fn(),
      refreshAgents: vi.fn(async (): Promise<readonly unknown[]> => created()),
      onCompleted: vi.fn(),
    } satisfies QuickStartProps;
    const quickStart = createQuickStart(props);
    return {
      props,
      quickStart,
      now: () => quickStart.store.getState(),
      write: () => quickStart.update({ agentName: ' 北欧照明 ', targetProfileDescription: '灯具批发商' }),
    };
  }

  return {
    service,
    toastTexts: () => notice.mock.calls.map(([{ text1 }]) => text1),
    open,
    /** Opens a quick start as in a new window, which restores the stored draft; possibly for certain companies. */
    async openScreen(companyIds: readonly number[] = []) {
      const screen = open();
      screen.quickStart.openFor(companyIds);
      stops.push(persistQuickStart(screen.quickStart, auth, screen.props.discard)!.stop);
      await vi.advanceTimersByTimeAsync(10);
      return screen;
    },
    /** Lets all screens store their drafts, as when their window closes. */
    close: () => window.dispatchEvent(new Event('pagehide')),
    /** Ends all windows' access to the stored drafts. */
    stopAll,

    /** The assistants with the name that `write` enters. */
    created,
    /** The requests to create an assistant. */
    submitted,
    submittedKeys: () =>
      new Set(submitted().map((body) => (body as { idempotency_key: string }).idempotency_key)),
    /** Makes these requests fail until the returned function is called. */
    failSubmissions,
    /** Submits the draft while no response arrives, until the client gives up. */
    async submitUnanswered({ submit }: QuickStart, { isProcessed }: { isProcessed: boolean }) {
      const heal = failSubmissions({ offline: true, afterwards: isProcessed });
      const submission = submit();
      await vi.advanceTimersByTimeAsync(30_000);
      await submission;
      heal();
    },

    /** Sets the response to the next generation of a draft. */
    respondToGeneration,
    respondWithDraft: (draft: object) => respondToGeneration({ status: 'done', draft }),

    /** Lets the service complete the running jobs, and the client notice it. */
    async finish() {
      await vi.advanceTimersByTimeAsync(1100);
      service.clock.advance(10_000);
      await vi.advanceTimersByTimeAsync(3300);
    },
  };
}
