import type { ActionCompany } from '@/conversation/results/actions';

const MOST = 3;
const WITHOUT_NAMED = 2;
/** Shorter names turn up inside other words. */
const SHORTEST_NAME = 3;

/** The companies to go on with: those that the answer's text names, else the first two. */
export function chooseTargets(companies: readonly ActionCompany[], text: string): ActionCompany[] {
  const said = text.toLowerCase();
  const named = companies.filter(
    ({ name }) => name.length >= SHORTEST_NAME && said.includes(name.toLowerCase()),
  );
  return named.length ? named.slice(0, MOST) : companies.slice(0, WITHOUT_NAMED);
}
