import styles from './loading.module.css';

export function Spinner({ size = 20, color = 'var(--c-brand-1)' }: { size?: number; color?: string }) {
  const stroke = size < 24 ? 3 : 2.4;
  return (
    <svg className={styles['spinner']} width={size} height={size} viewBox="0 0 24 24" fill="none" aria-hidden>
      <circle cx="12" cy="12" r="9.5" stroke={color} strokeWidth={stroke} opacity="0.2" />
      <path d="M21.5 12A9.5 9.5 0 0 0 12 2.5" stroke={color} strokeWidth={stroke} strokeLinecap="round" />
    </svg>
  );
}
