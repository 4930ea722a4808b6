import { getLocalImageSource } from '@/platform/local-image';
import type { LandingProps } from '../slots';
import styles from './landing.module.css';

/** Greets in a chat that has no message yet. */
export function PlainLanding({ composer }: LandingProps) {
  return (
    <div className={styles.landing}>
      <img src={getLocalImageSource('vostrel/vostrel_220_3x.png').uri} width={112} height={112} alt="" />
      <h1>今天想找什么样的客户？</h1>
      <p>说出产品和市场，我来找买家、查背景、写开发信</p>
      <div className={styles.composer}>{composer}</div>
    </div>
  );
}
