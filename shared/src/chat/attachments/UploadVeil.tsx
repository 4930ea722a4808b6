import { RotateCw } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './attachments.module.css';
import type { ComposerAttachment } from './attachment';

export interface UploadVeilProps {
  uploadStatus?: ComposerAttachment['uploadStatus'] | undefined;
  progress?: number | undefined;
  onRetry?: (() => void) | undefined;
}

const RADIUS = 13;
const LENGTH = 2 * Math.PI * RADIUS;

/** Lies over a file until it has arrived: how far it is, or the way to try again. */
export function UploadVeil({ uploadStatus, progress = 0, onRetry }: UploadVeilProps) {
  if (uploadStatus === 'uploading')
    return (
      <div className={styles.veil} role="progressbar" aria-label="上传中" aria-valuenow={progress}>
        {/* Before the first figure, and while the service stores it, the ring turns. */}
        <svg width="32" height="32" viewBox="0 0 32 32" data-turning={progress < 5 || progress > 98}>
          <circle cx="16" cy="16" r={RADIUS} opacity="0.35" />
          <circle
            cx="16"
            cy="16"
            r={RADIUS}
            strokeDasharray={LENGTH}
            strokeDashoffset={LENGTH * (1 - Math.max(0.12, progress / 100))}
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
