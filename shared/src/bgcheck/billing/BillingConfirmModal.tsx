import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import { DialogCancel, GeneralModal } from '@/design/controls/modal';
import { TIME_TO_NOTICE_MS } from '@/platform/pause';
import {
  BILLING_CONFIRM_REFUND_HINT,
  resolveBillingConfirmPresentation,
  type BillingEstimate,
} from '../rules/billing';
import styles from './billing.module.css';

const MAX_NAMES = 5;

export interface BillingConfirmModalProps {
  visible: boolean;
  title: string;
  companyNames: readonly string[];
  /** Rows that were left out because they look like headings. */
  likelyHeadings?: readonly string[];
  onIncludeHeadings?: () => unknown;
  estimate?: BillingEstimate | null | undefined;
  /** The capacity of the queue; absent if unknown. */
  queueLimit?: number | null | undefined;
  queueUsed?: number | null | undefined;
  submitting: boolean;
  /** Called on "取消" and when the dialog is dismissed. */
  onCancel: () => unknown;
  onConfirm: () => unknown;
}

/** Confirms checks, with the companies, the costs and the effect on the queue. */
export function BillingConfirmModal(props: BillingConfirmModalProps) {
  const {
    visible,
    companyNames,
    likelyHeadings = [],
    onIncludeHeadings,
    estimate,
    queueLimit,
    queueUsed,
    submitting,
    onCancel,
    onConfirm,
  } = props;
  const { title, description, showConsumption, confirmLabel } = resolveBillingConfirmPresentation(
    props.title,
    estimate?.mode,
  );
  const count = companyNames.length;
  const names = companyNames.slice(0, MAX_NAMES).join('、');
  const queueAfter = Math.max(0, queueUsed ?? 0) + count;
  const overflows = typeof queueLimit === 'number' && queueAfter > queueLimit;
  return (
    <GeneralModal
      visible={visible}
      // A running submission cannot be cancelled here.
      isBusy={submitting}
      onClose={onCancel}
      // After the cards are read it opens by itself, and the user may be pressing the page meanwhile.
      suppressInitialBackdropPressMs={TIME_TO_NOTICE_MS}
      title={title}
      width={480}
      showButton={false}
      formContent={
        <div className={styles.content}>
          <p>{description}</p>
          <div className={styles.companies}>
            <span>对谁背调（{count} 家）</span>
            <strong>{count > MAX_NAMES ? `${names} 等 ${count} 家` : names}</strong>
          </div>
          {likelyHeadings.length > 0 && (
            <div className={styles.headings}>
              <span>疑似表头，未计入：{likelyHeadings.join('、')}</span>
              <Button size="small" disabled={submitting} onClick={onIncludeHeadings}>
                是公司，一起背调
              </Button>
            </div>
          )}
          {estimate && showConsumption ? (
            <div className={styles.costs}>
              <strong>{estimate.text}</strong>
              <span>{BILLING_CONFIRM_REFUND_HINT}</span>
            </div>
          ) : null}
          {typeof queueLimit === 'number' ? (
            <p data-overflows={overflows || undefined}>
              {overflows
                ? `队列容量不足：上限 ${queueLimit} 家，提交后需 ${queueAfter} 家`
                : `提交后队列 ${queueAfter}/${queueLimit} 家`}
            </p>
          ) : null}
          <div className={styles.buttons}>
            <DialogCancel disabled={submitting} />
            <Button
              tone="primary"
              aria-label={confirmLabel}
              aria-busy={submitting}
              data-overflows={overflows || undefined}
              disabled={submitting || overflows}
              onClick={() => onConfirm()}
            >
              {submitting ? <Spinner size={16} color="#fff" /> : confirmLabel}
            </Button>
          </div>
        </div>
      }
    />
  );
}
