export type OutreachEmailTone = 'professional' | 'friendly' | 'caring' | 'concise';
/** The user gives points and the assistant writes, or the user writes the mail. */
export type OutreachAuthoringMode = 'points' | 'template';

export interface OutreachEmailAttachment {
  id: string;
  kind: 'constraint' | 'content';
  name: string;
  file_key: string;
  url?: string;
  size?: number;
  mime_type?: string;
}

/** One mail of an assistant's sequence; they are sent in the order of their list. */
export interface OutreachEmailStep {
  id: string;
  title: string;
  goal: string;
  tone: OutreachEmailTone;
  content_points: string[];
  constraints: string[];
  notes: string;
  attachments: OutreachEmailAttachment[];
  /** "Subject: …", an empty line, the text. Without a subject the text alone. */
  source_template?: string;
}
