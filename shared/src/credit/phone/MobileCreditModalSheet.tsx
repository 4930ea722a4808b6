import { Suspense } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { useIsPhone } from '@/design/theme';
import { lazyPart } from '@/platform/lazy-part';
import { LoadingArea } from '@/platform/loading-area';
import styles from './purchase.module.css';

const CreditModal = lazyPart(async () => (await import('../centre/CreditModal')).CreditModal);

/** The membership centre as a sheet over the chat. */
export const MobileCreditModalSheet = ({ onClose }: { onClose: () => void }) => (
  <GeneralModal
    visible
    onClose={onClose}
    accessibilityLabel="会员中心"
    fromBottom={useIsPhone()}
    width={500}
    borderRadius={16}
    contentPadding={0}
    showButton={false}
    formContent={
      <div className={styles.sheet}>
        <Suspense fallback={<LoadingArea />}>
          <CreditModal onClose={onClose} />
        </Suspense>
      </div>
    }
  />
);
