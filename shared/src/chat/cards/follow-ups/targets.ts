import type { ActionCompany } from '@/conversation/results/actions';

const MAX_TARGETS = 3;
const DEFAULT_TARGETS = 2;
/** Shorter names often occur inside other words. */
const MIN_NAME_LENGTH = 3;

/** Chooses the companies for the next steps: those named in the answer's text, otherwise the first two. */
export function chooseTargets(companies: readonly ActionCompany[], text: string): ActionCompany[] {
  const lowerText = text.toLowerCase();
  const named = companies.filter(
    ({ name }) => name.length >= MIN_NAME_LENGTH && lowerText.includes(name.toLowerCase()),
  );
  return named.length ? named.slice(0, MAX_TARGETS) : companies.slice(0, DEFAULT_TARGETS);
}
