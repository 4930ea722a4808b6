/*
 * Shows a centred notice for an unknown address, with a button to the chat.
 */
import styles from './app.module.css';
import { BackToChat } from './BackToChat';

export default function NotFound() {
  return (
    <div className={styles.centre}>
      <div className={styles.notice}>
        页面未找到
        <BackToChat />
      </div>
    </div>
  );
}
