import type { ComponentType } from 'react';
import { getLocalImageSource } from '@/platform/local-image';
import { useCurrentRoutePath } from '@/routing/navigation';
import { usesSidebarFrame } from '@/shell/frame/frame-of-route';
import { BackToChat } from './BackToChat';
import styles from './placeholder-screen.module.css';

const placeholders = new Map<string, ComponentType>();

/** Stands where a domain has not brought its screen yet, and says so. */
export function placeholderScreen(title: string): ComponentType {
  const known = placeholders.get(title);
  if (known) return known;
  function Placeholder() {
    const hasSidebar = usesSidebarFrame(useCurrentRoutePath());
    return (
      <div className={styles.place}>
        <img src={getLocalImageSource('vostrel/vostrel_220_3x.png').uri} width={96} height={96} alt="" />
        <h1>{title}</h1>
        <p>这个页面还在准备中</p>
        {hasSidebar ? null : <BackToChat />}
      </div>
    );
  }
  placeholders.set(title, Placeholder);
  return Placeholder;
}
