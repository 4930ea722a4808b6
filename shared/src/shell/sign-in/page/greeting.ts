import type { LoginState } from '../store/login-state';

const GREETINGS = ['Hi，我是澜策', '你的外贸获客专家'] as const;
const TYPING_MS = 150;
const DELETING_MS = 100;
const HOLD_MS = 2000;

type Greeting = LoginState['greeting'];

export const typingText = ({ phrase, length }: Greeting): string =>
  (GREETINGS[phrase] ?? '').slice(0, length);

/** The next step of the typing animation, and the delay before it. */
export function nextGreeting({ phrase, length, deleting }: Greeting): { after: number; next: Greeting } {
  const whole = GREETINGS[phrase]?.length ?? 0;
  if (!deleting && length < whole)
    return { after: TYPING_MS, next: { phrase, length: length + 1, deleting } };
  if (!deleting) return { after: HOLD_MS, next: { phrase, length: length - 1, deleting: true } };
  if (length > 0) return { after: DELETING_MS, next: { phrase, length: length - 1, deleting } };
  return { after: 0, next: { phrase: (phrase + 1) % GREETINGS.length, length: 0, deleting: false } };
}
