import { expect, vi } from 'vitest';
import { emptyDraft, withText } from '../request/draft';
import { roleOfRoute, type EditRole } from '../roles';
import { createEditRuntime } from '../runtime/create-edit-runtime';
import { requestStorageOf } from '../storage';

const viewOf = (route: Parameters<typeof roleOfRoute>[0]) => {
  const kinds = ['company_profile', 'ideal_customer_profile', 'outreach_strategy'];
  return { target: roleOfRoute(route, { deliverables: kinds.map((kind) => ({ kind })) }), open: true };
};
export const wikiView = (pagePath: string) => viewOf({ pagePath, deliverableSlug: null });
export const documentView = (deliverableSlug: string) => viewOf({ pagePath: null, deliverableSlug });
export const PROFILE = documentView('company-profile');
export const CUSTOMER = documentView('ideal-customer-profile');

/** The row of a turn whose changes were saved. */
export const SAVED = 'commit 已保存到知识库';

const closers: (() => void)[] = [];
/** Closes all clients. What they were doing has no further effect, as after the end of their process. */
export const closeClients = () => closers.splice(0).forEach((close) => close());

let users = 0;
/** Opens a page with its conversation, without a screen. Another client of the same owner finds what this one has stored. */
export function openClient(view = PROFILE, owner = `user-${(users += 1)}`) {
  const onPublished = vi.fn();
  const toast = vi.fn();
  const storage = requestStorageOf(owner);
  const runtime = createEditRuntime({ storage, onPublished, toast });
  closers.push(() => {
    Object.assign(storage, {
      writeDraft: () => undefined,
      writeTickets: () => undefined,
      readTickets: () => [],
    });
    runtime.leavePage();
  });
  runtime.setView(view);
  const stateOf = (role: EditRole = 'company_profile') => runtime.panel.getState().roles[role];
  const type = (text: string) => runtime.updateDraft(withText(stateOf()?.draft ?? emptyDraft(), text));
  /** The kinds and texts of the rows: "user 改短一点". */
  const texts = (role?: EditRole) =>
    stateOf(role)?.rows.map(
      (row) => `${row.kind} ${'text' in row ? row.text : 'title' in row ? row.title : ''}`,
    ) ?? [];
  const ready = (role?: EditRole) => until(() => expect(stateOf(role)?.phase).toBe('ready'));
  /** Waits until the assistant has finished. */
  const done = () =>
    until(() => expect(stateOf()).toMatchObject({ journal: { running: false }, pendingRequest: null }));
  /** Sends a request, also if the conversation could not be loaded. */
  const say = async (text: string) => {
    await until(() => expect(stateOf()?.phase).toMatch(/ready|failed/));
    type(text);
    await runtime.send();
  };
  return { runtime, owner, stateOf, type, texts, ready, done, say, onPublished, toast };
}

/** Advances the time until the check passes. */
export async function until(check: () => void): Promise<void> {
  for (let tries = 0; tries < 200; tries++) {
    try {
      check();
      return;
    } catch {
      await vi.advanceTimersByTimeAsync(50);
    }
  }
  check();
}

/** Waits until a request that has not started counts as failed. */
export const passStartDeadline = () => vi.advanceTimersByTimeAsync(150_000);
