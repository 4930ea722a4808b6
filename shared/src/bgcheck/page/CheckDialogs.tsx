import { useEffect, useState } from 'react';
import { useCreditContext, useCreditStore } from '@/credit/store';
import { LoadingComponent } from '@/design/controls/loading';
import { GeneralModal } from '@/design/controls/modal';
import { BillingConfirmModal } from '../billing/BillingConfirmModal';
import { companyRecordMeta } from '../records/record-texts';
import { BILLING_CONFIRM_HOME_TITLE, estimateBilling } from '../rules/billing';
import { useChecks, useChecksStore } from '../state/context';
import type { Confirmation } from '../state/types';

const TITLES: Record<Confirmation['source'], string> = {
  info: BILLING_CONFIRM_HOME_TITLE,
  prospect: '确认为这些潜客背调',
  sheet: '确认这批公司',
  card: '确认识别结果',
};
const DEFAULT_PRICE = 10;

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
  const { confirm, cancelConfirmation } = useChecksStore().getState();
  const credit = useCreditStore();
  const loadedQuota = useCreditContext((state) => state.backgroundCheckQuota);
  const [outdatedQuota, setOutdatedQuota] = useState<typeof loadedQuota>(null);
  // Refreshed each time the confirmation opens; the store keeps it up to date while it is open.
  useEffect(() => {
    if (!confirmation) return;
    const { refreshBackgroundCheckQuota } = credit.getState();
    void refreshBackgroundCheckQuota().then((isRefreshed) =>
      setOutdatedQuota(isRefreshed ? null : credit.getState().backgroundCheckQuota),
    );
  }, [confirmation, credit]);
  // An outdated quota could promise free checks that are already used up.
  const quota = loadedQuota === outdatedQuota && !loadedQuota?.is_enterprise ? null : loadedQuota;
  if (!confirmation) return null;
  const { source, companies } = confirmation;
  return (
    <BillingConfirmModal
      visible
      title={TITLES[source]}
      companyNames={companies.map(({ company_name: name }) => name)}
      estimate={estimateBilling(companies.length, quota, quota?.point_price ?? DEFAULT_PRICE)}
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
      confirmDisabled={isDeleting}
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
