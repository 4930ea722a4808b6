import styles from './dropdown.module.css';

export function GeneralDropdownEmpty({ label = '暂无选项' }: { label?: string | undefined }) {
  return (
    <div className={styles['empty']} role="presentation">
      {label}
    </div>
  );
}
