import styles from './terms.module.css';

export const TermsLink = ({ text, onPress }: { text: string; onPress: () => void }) => (
  <button type="button" className={styles.link} onClick={onPress}>
    {text}
  </button>
);
