import { LoadingComponent } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { BillingConfirmModal } from '../billing/BillingConfirmModal';
import { companyRecordMeta } from '../records/record-texts';
import { BILLING_CONFIRM_HOME_TITLE } from '../rules/billing';
import { useChecks, useChecksStore } from '../state/context';
import type { Confirmation } from '../state/types';
import type { BackgroundCheckCompanyInput } from '../types';
import { useEstimate } from './use-estimate';

const TITLES: Record<Confirmation['kind'], string> = {
  typed: BILLING_CONFIRM_HOME_TITLE,
  repeated: BILLING_CONFIRM_HOME_TITLE,
  prospects: '确认为这些潜客背调',
  sheet: '确认这批公司',
  cards: '确认识别结果',
};

/** With the domain, so that the user notices a wrong one before paying. */
const nameWithDomain = ({ company_name: name, domain }: BackgroundCheckCompanyInput): string =>
  domain && domain !== name ? `${name}（${domain}）` : name;

/** The confirmations and loading overlays of the page. */
export const CheckDialogs = () => (
  <>
    <Confirm />
    <DeleteRecord />
    <Busy />
  </>
);

function Confirm() {
  const confirmation = useChecks((state) => state.confirmation);
  const submitting = useChecks((state) => state.confirmSubmitting);
  const queue = useChecks((state) => state.queue);
  const { confirm, cancelConfirmation, includeHeadings } = useChecksStore().getState();
  const estimate = useEstimate(confirmation);
  if (!confirmation) return null;
  const { kind, companies } = confirmation;
  const likelyHeadings = kind === 'typed' ? confirmation.likelyHeadings : [];
  return (
    <BillingConfirmModal
      visible
      title={TITLES[kind]}
      companyNames={companies.map(nameWithDomain)}
      likelyHeadings={likelyHeadings.map(({ raw_row, company_name }) => raw_row ?? company_name)}
      onIncludeHeadings={includeHeadings}
      estimate={estimate}
      queueLimit={queue?.queue_limit}
      queueUsed={queue?.used_companies}
      submitting={submitting}
      onCancel={cancelConfirmation}
      onConfirm={confirm}
    />
  );
}

function DeleteRecord() {
  const recordToDelete = useChecks((state) => state.recordToDelete);
  // A company may have several records.
  const hasDuplicates = useChecks(({ records }) =>
    records?.some(
      ({ record_id, company_name }) =>
        company_name === recordToDelete?.company_name && record_id !== recordToDelete.record_id,
    ),
  );
  const details = recordToDelete && hasDuplicates ? `（${companyRecordMeta(recordToDelete)}）` : '';
  const isDeleting = useChecks((state) => state.isDeleting);
  const { setRecordToDelete, deleteRecord } = useChecksStore().getState();
  return (
    <GeneralModal
      visible={recordToDelete !== null}
      type="confirm"
      title="删除背调记录"
      description={`删除「${recordToDelete?.company_name}」${details}后，该记录和报告将不可恢复。确认删除吗？`}
      confirmText={isDeleting ? '删除中...' : '删除'}
      isBusy={isDeleting}
      confirmButtonColor="var(--c-bg-1)"
      confirmTextColor="var(--c-red-dark)"
      confirmBorderColor="var(--c-red-dark)"
      maxWidth={440}
      onClose={() => setRecordToDelete(null)}
      onConfirm={deleteRecord}
    />
  );
}

function Busy() {
  const sheetReading = useChecks((state) => state.sheetReading);
  const isRecognizing = useChecks((state) => state.cardStage === 'recognizing');
  return (
    <LoadingComponent
      visible={sheetReading || isRecognizing}
      displayText={sheetReading ? '正在读取表格，请稍候…' : '正在识别图片里的公司信息，请稍候…'}
    />
  );
}
