/*
 * Shows one notice in a modal without the modal's own button: picture, cross, title, text and an
 * optional action button. The cross and the modal close it through `onClose`, and so does the
 * action button, which may then open a link.
 */
import { X } from 'lucide-react';
import { useOpenExternalUrl } from '@/design/controls/external-link/context';
import { GeneralModal } from '@/design/controls/modal';
import { GeneralPressable } from '@/design/controls/pressable';
import { NextStepButton } from '@/design/controls/step-button';
import { getLocalImageSource } from '@/platform/local-image';
import type { LatestNotification } from '@/navigation/types';
import styles from './dialogs.module.css';
import { PointsReformText } from './PointsReformText';

/**
 * Looked for anywhere in the title. A match shows the formatted announcement and ignores the
 * notice's `content`.
 */
const POINTS_REFORM = '积分体系全新升级';

interface SystemNoticeDialogProps {
  notice: LatestNotification;
  onClose: () => void;
}

/** A notice of the service to all users. */
export function SystemNoticeDialog({ notice, onClose }: SystemNoticeDialogProps) {
  const openExternal = useOpenExternalUrl();
  const { title, content, image_url, button_text, button_url, button_action } = notice;
  // Closes the notice whatever the action is. A link opens only if the action is `url` and an
  // address is given; otherwise the button just closes.
  const press = () => {
    onClose();
    if (button_action === 'url' && button_url) openExternal(button_url);
  };
  // Runs of line breaks separate paragraphs and blank parts are dropped, so "A\r\n\r\nB" gives two
  // paragraphs. Without `content` only the title and button remain, and an empty `image_url` falls
  // back to the bundled picture.
  return (
    <GeneralModal
      visible
      onClose={onClose}
      accessibilityLabel={title}
      showButton={false}
      contentPadding={0}
      width={480}
      formContent={
        <article className={styles.notice}>
          <img src={image_url || getLocalImageSource('navigation/notification_2_3x.png').uri} alt="" />
          <GeneralPressable className={styles.cross} accessibilityLabel="关闭" onPress={onClose}>
            <X size={16} aria-hidden />
          </GeneralPressable>
          <div className={styles.words}>
            <h2>{title}</h2>
            {title.includes(POINTS_REFORM) ? (
              <PointsReformText />
            ) : (
              content
                ?.split(/[\r\n]+/)
                .filter((part) => part.trim())
                .map((part) => <p key={part}>{part}</p>)
            )}
            {button_text ? (
              <NextStepButton
                text={button_text}
                onPress={press}
                textSize={14}
                borderRadius={8}
                paddingVertical={12}
                numberOfLines={1}
              />
            ) : null}
          </div>
        </article>
      }
    />
  );
}
