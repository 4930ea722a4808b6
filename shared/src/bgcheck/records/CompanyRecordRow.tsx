import { MessageSquareText, UserSearch, type LucideIcon } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { isPressOnControl, openContextMenu } from '@/design/screen/row-press';
import { pause, TIME_TO_NOTICE_MS } from '@/platform/pause';
import type { BackgroundCheckRecord } from '../types';
import {
  ACTION_LABELS,
  companyRecordMenuActions,
  companyRecordPrimaryAction,
  companyRecordProspectId,
  recordChatId,
  type RecordAction,
} from './actions';
import { CompanyRecordMenu } from './CompanyRecordMenu';
import { RecordDetails } from './RecordDetails';
import styles from './records.module.css';
import { companyInitial, companyRecordStatusPill } from './record-texts';

interface LinkProps {
  Icon: LucideIcon;
  label: string;
  accessibilityLabel: string;
  isWideOnly?: boolean;
  onPress: () => unknown;
}
const RecordLinkButton = ({ Icon, label, accessibilityLabel, isWideOnly, onPress }: LinkProps) => (
  <button
    type="button"
    className={styles.link}
    data-wide-only={isWideOnly}
    aria-label={accessibilityLabel}
    onClick={() => onPress()}
  >
    <Icon size={12} aria-hidden />
    {label}
  </button>
);

interface CompanyRecordRowProps {
  record: BackgroundCheckRecord;
  /** An action on the record is in progress. */
  isBusy: boolean;
  isMenuDisabled: boolean;
  onAction: (action: RecordAction, record: BackgroundCheckRecord) => unknown;
}

export function CompanyRecordRow({ record, isBusy, isMenuDisabled, onAction }: CompanyRecordRowProps) {
  const { company_name: name } = record;
  const { label, tone } = companyRecordStatusPill(record);
  const primary = companyRecordPrimaryAction(record);
  const hasChat = recordChatId(record) !== null;
  const openChat = () => onAction('chat', record);
  const actions = companyRecordMenuActions(record);
  const [isMenuOpen, setMenuOpen] = useState(false);
  /** The last press, until shortly afterwards. "取消" becomes "重试" at the same place, and another press must not undo it. */
  const [lastPress, setLastPress] = useState<{ action: RecordAction } | null>(null);
  const isLocked = isBusy || (lastPress !== null && lastPress.action !== primary);
  const press = async (action: RecordAction) => {
    const current = { action };
    setLastPress(current);
    await onAction(action, record);
    await pause(TIME_TO_NOTICE_MS);
    setLastPress((latest) => (latest === current ? null : latest));
  };
  return (
    // Keyboard users press the button inside, whose clicks arrive here.
    // oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-noninteractive-element-interactions
    <li
      className={styles.row}
      onClick={(event) => {
        if (hasChat && !isPressOnControl(event)) openChat();
      }}
      onContextMenu={isMenuDisabled || !actions.length ? undefined : openContextMenu(() => setMenuOpen(true))}
    >
      {hasChat ? (
        <button
          type="button"
          data-opens-row
          data-sw-ring="inset"
          className={styles.open}
          aria-label={`打开${name}的原对话`}
        />
      ) : null}
      <span className={styles.initial} aria-hidden>
        {companyInitial(name)}
      </span>
      <div className={styles.company}>
        <div className={styles.head}>
          <strong title={name}>{name}</strong>
          {companyRecordProspectId(record) === null ? null : (
            <RecordLinkButton
              Icon={UserSearch}
              label="查看潜客"
              accessibilityLabel={`查看${name}的潜客`}
              isWideOnly
              onPress={() => onAction('prospect', record)}
            />
          )}
          {hasChat ? (
            <RecordLinkButton
              Icon={MessageSquareText}
              label="查看原对话"
              accessibilityLabel={`查看${name}的原对话`}
              onPress={openChat}
            />
          ) : null}
        </div>
        <RecordDetails record={record} />
      </div>
      <div className={styles.end}>
        <span className={styles.pill} data-tone={tone}>
          {label}
        </span>
        {primary ? (
          <Button
            size="small"
            className={styles.primary}
            aria-label={`${ACTION_LABELS[primary]}${name}`}
            // `disabled` would remove the focus.
            aria-disabled={isLocked}
            onPointerLeave={({ pointerType }) => {
              // A finger leaves the button after every tap.
              if (pointerType !== 'touch') setLastPress(null);
            }}
            onClick={() => {
              if (!isLocked) void press(primary);
            }}
          >
            {ACTION_LABELS[primary]}
          </Button>
        ) : null}
        <CompanyRecordMenu
          actions={actions}
          disabled={isMenuDisabled}
          open={isMenuOpen}
          onOpenChange={setMenuOpen}
          onAction={(action) => onAction(action, record)}
        />
      </div>
    </li>
  );
}
