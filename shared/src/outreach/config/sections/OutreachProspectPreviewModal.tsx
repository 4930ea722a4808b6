import { loadedData } from '@/core/reading';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { toUserMessage } from '@/core/errors';
import { GeneralModal } from '@/design/controls/modal';
import { useIsPhone } from '@/design/theme';
import type { ProspectCompany } from '@/prospects/data/company';
import { PICKER_MODAL_WIDTH, usePickerModalSize } from '@/prospects/pool/picker-size';
import { usePickerQuery } from '@/prospects/pool/use-picker-query';
import { CompanyCardList } from '@/prospects/shared-parts';
import type { OutreachProspectPreviewModalProps } from './props';
import styles from './prospects/prospects.module.css';
import { useActiveProspects } from './prospects/use-active-prospects';

const NO_COMPANIES: readonly ProspectCompany[] = [];

/** A read-only list of the companies in a pool or group, or of all companies. */
export function OutreachProspectPreviewModal(props: OutreachProspectPreviewModalProps) {
  const { title, seaGroupId, agentId, onClose } = props;
  const reading = useActiveProspects({ seaGroupId, agentId });
  const { failure, retry, hasColleagues } = reading;
  const data = loadedData(reading);
  const query = usePickerQuery(data ?? NO_COMPANIES);
  const size = usePickerModalSize();
  const isPhone = useIsPhone();
  const message = failure && toUserMessage(failure, { fallback: '加载潜客失败' }).message;
  return (
    <GeneralModal
      visible
      type="form"
      title={title}
      width={PICKER_MODAL_WIDTH}
      {...size}
      fromBottom={isPhone}
      showButton={false}
      onClose={onClose}
      formContent={
        <div className={styles.dialog}>
          {message ? <LoadFailure text={message} fills={!data} onRetry={retry} /> : null}
          {data ? (
            <div className={styles.list}>
              <CompanyCardList
                {...query}
                readOnly
                disableDetailOpen
                pickerMode
                externalList
                transparentSurface
                emptyText={hasColleagues ? '这些潜客属于同事，不在这里显示' : '该分组下暂无潜客'}
                listFilterKey={`preview:${agentId ?? ''}:${seaGroupId ?? ''}|${query.listFilterKey}`}
              />
            </div>
          ) : message ? null : (
            <LoadingComponent isModal={false} displayText="加载潜客..." />
          )}
        </div>
      }
    />
  );
}
