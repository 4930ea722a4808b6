import { useRef, useState } from 'react';
import { markOutreachTodayPlanRead } from '../../calls/workbench';
import type { OutreachPlanSection } from '../../model/daily-digest';

/** On a board that stays open, tomorrow's replies come under the same key as today's. */
const contentOf = ({ key, content_hash }: OutreachPlanSection): string => `${key.trim()} ${content_hash}`;

/** Which matters of the day the user has opened. The service keeps it for one assistant; for all together nobody does. */
export function useReadMarks(agentId: number | null) {
  const [read, setRead] = useState<readonly string[]>([]);
  /** Told, or being told: two quick presses are one. */
  const told = useRef(new Set<string>());
  const isUnread = (section: OutreachPlanSection): boolean =>
    Boolean(section.unread && section.count > 0 && section.key.trim()) && !read.includes(contentOf(section));

  const mark = async (section: OutreachPlanSection): Promise<void> => {
    const { key: name, unread, content_hash } = section;
    const [key, hash, content] = [name.trim(), content_hash?.trim(), contentOf(section)];
    if (!key || !hash || agentId === null || !unread || told.current.has(content)) return;
    told.current.add(content);
    const { error } = await markOutreachTodayPlanRead(agentId, { section_key: key, content_hash: hash });
    if (error !== undefined) told.current.delete(content);
    else setRead((now) => [...now, content]);
  };
  return { isUnread, mark };
}
