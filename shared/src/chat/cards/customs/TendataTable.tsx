import { memo, useLayoutEffect, useRef, useState } from 'react';
import { GeneralHorizontalScrollView } from '@/design/controls/scroll';
import { EMPTY } from '@/design/values/customs-record';
import { COLUMNS, GOODS, GRID_COLUMNS, TENDATA_TABLE_MIN_WIDTH } from './columns';
import styles from './customs.module.css';
import type { TendataRecord } from '@/conversation/results/customs-record';

const grid = { gridTemplateColumns: GRID_COLUMNS, minWidth: TENDATA_TABLE_MIN_WIDTH };

/** Customs records with everything that is known of them. Narrower than its columns, it scrolls sideways. */
export const TendataTable = memo(function TendataTable({ records }: { records: readonly TendataRecord[] }) {
  return (
    <div className={styles.table}>
      <GeneralHorizontalScrollView fadesOut>
        <div role="table" aria-label="海关数据" className={styles.grid} style={grid}>
          <div role="row" className={styles.row} data-head>
            {COLUMNS.map(({ title, isRight }) => (
              <span key={title} role="columnheader" data-right={isRight}>
                {title}
              </span>
            ))}
          </div>
          {records.map((record) => (
            <div key={record.id} role="row" className={styles.row}>
              {COLUMNS.map(({ title, isRight, isLong, cell }, at) => (
                <span key={title} role="cell" data-right={isRight} data-long={isLong}>
                  {at === GOODS ? <TendataGoodsDescCell text={cell(record)} /> : cell(record)}
                </span>
              ))}
            </div>
          ))}
        </div>
      </GeneralHorizontalScrollView>
    </div>
  );
});

/** Two lines of what was shipped; a press shows the rest. */
function TendataGoodsDescCell({ text }: { text: string }) {
  const line = useRef<HTMLSpanElement>(null);
  const [isLonger, setLonger] = useState(false);
  const [opened, setOpened] = useState<string | null>(null);
  const isOpen = opened === text;
  useLayoutEffect(() => {
    const box = line.current;
    if (box && !isOpen) setLonger(text !== EMPTY && box.scrollHeight > box.clientHeight + 1);
  }, [text, isOpen]);
  const words = (
    <span ref={line} className={styles.goods} data-open={isOpen || undefined}>
      {text}
    </span>
  );
  if (!isLonger) return words;
  return (
    <button type="button" className={styles.more} onClick={() => setOpened(isOpen ? null : text)}>
      {words}
      <span>{isOpen ? '收起' : '展开'}</span>
    </button>
  );
}
