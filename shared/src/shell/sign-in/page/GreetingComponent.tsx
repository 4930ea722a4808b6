import { useEffect } from 'react';
import { getLocalImageSource } from '@/platform/local-image';
import { useLoginContext, useLoginStore } from '../login-store';
import { typingText, nextGreeting } from './greeting';
import styles from './page.module.css';

/** The mascot with its greeting. The typing animation pauses while unmounted and then continues. */
export function GreetingComponent() {
  const login = useLoginStore();
  const greeting = useLoginContext((state) => state.greeting);
  useEffect(() => {
    const { after, next } = nextGreeting(greeting);
    const timer = setTimeout(() => login.setState({ greeting: next }), after);
    return () => clearTimeout(timer);
  }, [greeting, login]);
  return (
    <div className={styles.greeting}>
      <img src={getLocalImageSource('vostrel/vostrel_220_3x.png').uri} alt="" width={220} height={220} />
      <div className={styles.typed}>
        {typingText(greeting)}
        <i />
      </div>
    </div>
  );
}
