import { useRef, useState } from 'react';
import { markOutreachTodayPlanRead } from '../../calls/workbench';
import type { OutreachPlanSection } from '../../model/daily-digest';

/** Which matters of the day the user has opened. The service keeps it for one assistant; for all together nobody does. */
export function useReadMarks(agentId: number | null) {
  const [read, setRead] = useState<readonly string[]>([]);
  /** Told, or being told: two quick presses are one. */
  const told = useRef(new Set<string>());
  const isUnread = ({ key, unread, count }: OutreachPlanSection): boolean =>
    Boolean(unread && count > 0 && key.trim()) && !read.includes(key.trim());

  const mark = async ({ key: name, unread, content_hash }: OutreachPlanSection): Promise<void> => {
    const [key, hash] = [name.trim(), content_hash?.trim()];
    if (!key || !hash || agentId === null || !unread || told.current.has(key)) return;
    told.current.add(key);
    const { error } = await markOutreachTodayPlanRead(agentId, { section_key: key, content_hash: hash });
    if (error !== undefined) told.current.delete(key);
    else setRead((now) => [...now, key]);
  };
  return { isUnread, mark };
}
