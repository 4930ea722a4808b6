import { useRef, useState } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { useOnLayout } from '@/design/controls/layout-event';
import styles from './workspace.module.css';

/** Two lines of chips and the gap between them, in px. */
const ICP_CHIPS_CLAMP_HEIGHT = 50;
const ROUNDING_ERROR = 1;

const joinValues = (values: readonly string[] | undefined): string | undefined =>
  values?.filter(Boolean).join(' · ');

/** Formats all conditions of the ideal customer profile, each as one chip. */
export function buildIcpChips({ prompt_slots: { icp, seller } = {} }: AcquisitionAgent): string[] {
  const products = icp?.purchased_products?.trim() || seller?.main_products?.trim();
  return [
    icp?.countries?.trim(),
    joinValues(icp?.company_types),
    joinValues(icp?.headcount_ranges),
    products && `采购：${products}`,
  ].filter((chip): chip is string => Boolean(chip));
}

interface Props {
  chips: readonly string[];
  isExpanded: boolean;
  onToggle: () => void;
}

/** The conditions of the audience. In little space only two lines are visible until expanded. */
export function ConditionChips({ chips, isExpanded, onToggle }: Props) {
  const list = useRef<HTMLUListElement>(null);
  const [height, setHeight] = useState(0);
  useOnLayout(list, ({ nativeEvent }) => setHeight(Math.round(nativeEvent.layout.height)));
  if (!chips.length) return null;
  return (
    <div className={styles.conditions}>
      <span>找这样的客户</span>
      {height > ICP_CHIPS_CLAMP_HEIGHT + ROUNDING_ERROR ? (
        <button
          type="button"
          aria-expanded={isExpanded}
          aria-label={isExpanded ? '收起客群配置' : '展开全部客群配置'}
          onClick={onToggle}
        >
          {isExpanded ? '收起' : '展开全部'}
        </button>
      ) : null}
      <div className={styles.clamp} data-open={isExpanded || undefined}>
        <ul ref={list}>
          {chips.map((chip, index) => (
            // Texts are not unique.
            <li key={index} className="sw-one-line">
              {chip}
            </li>
          ))}
        </ul>
      </div>
    </div>
  );
}
