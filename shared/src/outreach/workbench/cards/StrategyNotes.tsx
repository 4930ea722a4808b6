import type { OutreachPlanCard } from '../../model/plan';
import { resolveStrategySections } from '../model/strategy';
import styles from './card.module.css';

/** The assistant's notes. A click opens the details, as on the card's header. */
export function StrategyNotes({ plan }: { plan: OutreachPlanCard | null | undefined }) {
  const sections = resolveStrategySections(plan);
  if (!sections.length) return null;
  return (
    <ul className={styles.notes} data-opens>
      {sections.map(({ title, content }) => (
        <li key={title}>
          <b>{title}</b>：{content}
        </li>
      ))}
    </ul>
  );
}
