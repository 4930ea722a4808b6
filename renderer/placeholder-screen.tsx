import type { ComponentType } from 'react';
import styles from './app.module.css';

const placeholders = new Map<string, ComponentType>();

/** Stands where a domain has not brought its screen yet. */
export function placeholderScreen(title: string): ComponentType {
  const known = placeholders.get(title);
  if (known) return known;
  const Placeholder = () => <div className={styles.centre}>{title}</div>;
  placeholders.set(title, Placeholder);
  return Placeholder;
}
