import { useState } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { showGlobalToast, useScreenFlag } from '@/design/theme';
import { arrayBufferToBase64, saveFileFromArrayBuffer } from '@/platform/files';
import { nativeServices } from '@/platform/native-services';
import styles from './centre.module.css';

const QR_DOWNLOAD_FILE_NAME = 'vostrin-wecom-customer-service-qr.png';

interface CreditPromoQrPreviewModalProps {
  isOpen: boolean;
  isCompact: boolean;
  /** The address of the picture. */
  address: string;
  onClose: () => void;
}

/** The QR code of the customer service, to scan or download. */
export function CreditPromoQrPreviewModal({
  isOpen,
  isCompact,
  address,
  onClose,
}: CreditPromoQrPreviewModalProps) {
  const size = useScreenFlag(({ width, height }) =>
    Math.max(220, Math.min(360, Math.floor(Math.min(width * 0.78, height * 0.46)))),
  );
  const [isSaving, setSaving] = useState(false);
  const { photos } = nativeServices();
  const save = async () => {
    if (isSaving) return;
    setSaving(true);
    try {
      if (photos && !(await photos.isPermitted())) {
        showGlobalToast('需要相册权限才能保存二维码', 'error');
        return setSaving(false);
      }
      const response = await fetch(address);
      if (!response.ok) throw new Error(`Loading the picture failed with status ${response.status}`);
      const arrayBuffer = await response.arrayBuffer();
      const filename = QR_DOWNLOAD_FILE_NAME;
      if (photos) await photos.save({ filename, base64: arrayBufferToBase64(arrayBuffer) });
      else if (!(await saveFileFromArrayBuffer({ filename, mimeType: 'image/png', arrayBuffer })))
        return setSaving(false);
      showGlobalToast(photos ? '二维码已保存到相册' : '二维码已下载', 'success');
      onClose();
    } catch {
      showGlobalToast('二维码保存失败，请稍后重试', 'error');
    }
    setSaving(false);
  };
  return (
    <GeneralModal
      visible={isOpen}
      onClose={onClose}
      title="客服二维码"
      fromBottom={isCompact}
      width={520}
      maxHeight="90%"
      cancelText="关闭"
      confirmText={isSaving ? '保存中...' : photos ? '保存到相册' : '下载图片'}
      confirmDisabled={isSaving}
      onConfirm={save}
      formContent={
        <div className={styles.code}>
          <img src={address} width={size} height={size} alt="客服企微二维码" />
          <p>{photos ? '保存到相册' : '下载'}后可扫码添加客服，领取会员权益</p>
        </div>
      }
    />
  );
}
