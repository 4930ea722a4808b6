import { useRef, type SyntheticEvent } from 'react';
import { ControlGroup } from '@/design/controls/group';
import { isUnreleasedChannel, type UnreleasedChannel } from '../../../calls/channel-roadmap';
import { OUTREACH_CHANNEL_OPTIONS } from '../../../model/channels';
import styles from './channels.module.css';

const URGE_TOOLTIP_WIDTH = 112;
const URGE_TOOLTIP_BADGE_OFFSET = 49;
const URGE_TOOLTIP_ROW_GUTTER = 8;

interface ChannelChipsProps {
  selected: readonly string[];
  readOnly: boolean;
  onToggle: (channel: string) => void;
  onUrge: (channel: UnreleasedChannel) => void;
}

/** Released channels can be selected; for upcoming ones the user can urge the developers, also in read-only forms. */
export function ChannelChips({ selected, readOnly, onToggle, onUrge }: ChannelChipsProps) {
  const row = useRef<HTMLDivElement>(null);
  /** Positions the tooltip so that it stays inside the row. */
  const positionTooltip = ({ currentTarget: chip }: SyntheticEvent<HTMLElement>) => {
    const badge = chip.querySelector('em')?.getBoundingClientRect();
    const end = row.current?.getBoundingClientRect().right;
    if (!badge || !end) return;
    const offset = Math.min(
      URGE_TOOLTIP_BADGE_OFFSET,
      end - URGE_TOOLTIP_ROW_GUTTER - URGE_TOOLTIP_WIDTH - badge.left,
    );
    chip.style.setProperty('--label-left', `${offset}px`);
  };
  return (
    <div ref={row}>
      <ControlGroup role="group" label="触达渠道" className={styles.channels}>
        {OUTREACH_CHANNEL_OPTIONS.map(({ value, label, enabled }) =>
          !enabled && isUnreleasedChannel(value) ? (
            <button
              key={value}
              type="button"
              className={styles.upcoming}
              onPointerEnter={positionTooltip}
              onFocus={positionTooltip}
              onClick={() => onUrge(value)}
            >
              {label}
              <em>
                即将上线
                <i aria-hidden>点击催促开发小哥</i>
              </em>
            </button>
          ) : (
            <button
              key={value}
              type="button"
              aria-pressed={selected.includes(value)}
              disabled={readOnly}
              onClick={() => onToggle(value)}
            >
              {label}
            </button>
          ),
        )}
      </ControlGroup>
    </div>
  );
}
