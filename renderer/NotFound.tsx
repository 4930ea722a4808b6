import styles from './app.module.css';

export default function NotFound() {
  return <div className={styles.centre}>页面未找到</div>;
}
