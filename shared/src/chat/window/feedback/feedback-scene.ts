import type { ChatMessage } from '@/conversation/types';

export type FeedbackScene = 'chat_acquisition' | 'chat_outreach_email' | 'background_check';

/** The first that an answer's intent names. */
const SCENE_OF_INTENT: readonly [string, FeedbackScene][] = [
  ['client_develop', 'chat_acquisition'],
  ['acquisition', 'chat_acquisition'],
  ['outreach_email', 'chat_outreach_email'],
  ['company_background_check', 'background_check'],
];

/** Nothing runs, and every question of the answer has been answered and gone on from. */
export const isTurnComplete = ({ isGenerating, interrupts }: ChatMessage): boolean =>
  !isGenerating && !(interrupts ?? []).some((entry) => entry && !entry.resumed_at);

/** What may be asked about an answer: only one that used the company's profile, and only when it is complete. */
export function resolveFeedbackScene(message: ChatMessage): FeedbackScene | null {
  if (message.type !== 'SYSTEM' || message.kb_used !== true || !isTurnComplete(message)) return null;
  const intent: unknown = message.intent;
  if (!Array.isArray(intent)) return null;
  return SCENE_OF_INTENT.find(([word]) => intent.includes(word))?.[1] ?? null;
}
