import { AgentAvatar } from '@/design/icons-product';
import type { AgentLandingProps } from '../slots';
import styles from './landing.module.css';

/** An agent's chat before its first message. */
export function PlainAgentLanding({ name, avatarUrl, text }: AgentLandingProps) {
  if (text) return <p className={styles.only}>{text}</p>;
  return (
    <div className={styles.landing}>
      <AgentAvatar avatarUrl={avatarUrl} name={name} size={72} />
      <h1>{name}</h1>
    </div>
  );
}
