import { RotateCw } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './attachments.module.css';
import type { ComposerAttachment } from './attachment';

export interface UploadOverlayProps {
  uploadStatus?: ComposerAttachment['uploadStatus'] | undefined;
  progress?: number | undefined;
  onRetry?: (() => void) | undefined;
}

const RADIUS = 13;
const CIRCUMFERENCE = 2 * Math.PI * RADIUS;

/** Covers a file until it is uploaded: shows the progress, or a retry button after a failure. */
export function UploadOverlay({ uploadStatus, progress = 0, onRetry }: UploadOverlayProps) {
  if (uploadStatus === 'uploading')
    return (
      <div className={styles.veil} role="progressbar" aria-label="上传中" aria-valuenow={progress}>
        {/* The ring spins before the first progress event and while the service stores the file. */}
        <svg width="32" height="32" viewBox="0 0 32 32" data-turning={progress < 5 || progress > 98}>
          <circle cx="16" cy="16" r={RADIUS} opacity="0.35" />
          <circle
            cx="16"
            cy="16"
            r={RADIUS}
            strokeDasharray={CIRCUMFERENCE}
            strokeDashoffset={CIRCUMFERENCE * (1 - Math.max(0.12, progress / 100))}
          />
        </svg>
      </div>
    );
  if (uploadStatus === 'failed')
    return (
      <GeneralPressable className={`${styles.veil} ${styles.failed}`} onPress={() => onRetry?.()}>
        <RotateCw size={16} aria-hidden />
        <span>上传失败</span>
        <span>请重试</span>
      </GeneralPressable>
    );
  return null;
}
