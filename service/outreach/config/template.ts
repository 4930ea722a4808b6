import { recordOrEmpty } from '../../core';
import type { AgentRecord } from '../../agents/records';

export interface Template {
  subject: string;
  html: string;
}

/** Splits a stored template into the subject in its first line and the body. */
export function readTemplate(text: unknown): Template | null {
  const template = typeof text === 'string' ? text.trim() : '';
  const [, subject = '', html = template] = /^subject:\s*(.*)\n+([\s\S]*)$/i.exec(template) ?? [];
  return template ? { subject, html } : null;
}

/** The user's mail templates; empty when the assistant writes the mails itself. */
export function templatesOf({ prompt_slots }: Pick<AgentRecord, 'prompt_slots'>): Template[] {
  const { authoring_mode, steps } = recordOrEmpty(recordOrEmpty(prompt_slots['email'])['email_designer']);
  if (authoring_mode !== 'template' || !Array.isArray(steps)) return [];
  return steps.flatMap((step) => readTemplate(recordOrEmpty(step)['source_template']) ?? []);
}
