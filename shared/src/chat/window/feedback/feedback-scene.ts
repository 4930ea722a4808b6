import type { ChatMessage } from '@/conversation/types';

/** What an answer was about; the service decides for each scene whether to ask for feedback. */
export type FeedbackScene = 'chat_acquisition' | 'chat_outreach_email' | 'background_check';

/** The first match with an answer's intent is used. */
const SCENE_OF_INTENT: readonly [string, FeedbackScene][] = [
  ['client_develop', 'chat_acquisition'],
  ['acquisition', 'chat_acquisition'],
  ['outreach_email', 'chat_outreach_email'],
  ['company_background_check', 'background_check'],
];

/** True if the answer has ended and all its questions have been answered. */
const isTurnComplete = ({ isGenerating, interrupts }: ChatMessage): boolean =>
  !isGenerating && !(interrupts ?? []).some((entry) => entry && !entry.resumed_at);

/** Returns the topic to ask about. Null unless the answer is complete and used the company profile. */
export function resolveFeedbackScene(message: ChatMessage): FeedbackScene | null {
  if (message.type !== 'SYSTEM' || message.kb_used !== true || !isTurnComplete(message)) return null;
  const intent: unknown = message.intent;
  if (!Array.isArray(intent)) return null;
  return SCENE_OF_INTENT.find(([word]) => intent.includes(word))?.[1] ?? null;
}
