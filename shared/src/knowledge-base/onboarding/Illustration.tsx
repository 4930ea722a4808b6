import { KbIcon } from '../kit';
import { MANIFEST_CHIPS, MANIFEST_ROWS } from './content';
import styles from './illustration.module.css';

/** Illustrates how a web site becomes a company's knowledge. */
export const Illustration = () => (
  <div className={styles.picture} role="img" aria-label="官网内容整理成企业知识">
    <p className={styles.source}>
      <KbIcon name="globe" size={15} />
      www.example.com
      <small>官网</small>
    </p>
    <i className={styles.connector} />
    <div className={styles.sheet}>
      <p>
        <KbIcon name="book" size={15} />
        企业知识
        <small>整理后</small>
      </p>
      {MANIFEST_ROWS.map(({ name, width }) => (
        <div key={name}>
          {name}
          <span>
            <i style={{ width }} />
          </span>
        </div>
      ))}
      <small>可查 · 可引用</small>
    </div>
    <div className={styles.chips}>
      {MANIFEST_CHIPS.map(({ icon, name }) => (
        <span key={name}>
          <KbIcon name={icon} size={13} />
          {name}
        </span>
      ))}
    </div>
  </div>
);
