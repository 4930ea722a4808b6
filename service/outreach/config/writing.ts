import { recordOrEmpty } from '../../agents/merge';
import type { Call } from '../../core/call';
import type { Routes } from '../../core/router';
import type { Trade } from '../../trade/example';
import { englishName } from '../../trade/goods';
import { cityOf } from '../../trade/sentences';
import { tradeOf } from '../../trade/trade';
import { readTemplate } from './template';

const toTextList = (value: unknown): string[] => (Array.isArray(value) ? value.map(String) : []);
const plain = (html: string) =>
  html
    .replace(/<br\s*\/?>|<\/p>/gi, '\n')
    .replace(/<[^>]*>/g, '')
    .trim();

const openings = (trade: Trade) => [
  `I came across your ${englishName(trade.goods[0])} while looking at importers in Hamburg.`,
  `Your spring catalogue caught my eye: the ${englishName(trade.goods[0])} in particular.`,
  `A quick question from a factory in ${cityOf(trade)}.`,
];

/** Writes one mail of the sequence for an invented customer. Variants differ in their opening. */
function preview(call: Call) {
  const trade = tradeOf(call.world, call.me);
  const subject = `Quick question about your range of ${englishName(trade.goods[0])}`;
  const step = recordOrEmpty(call.body['step']);
  const variant = call.number('variant', 0);
  const template = readTemplate(step['source_template']);
  const points = toTextList(step['content_points']).map((point) => `- ${point}`);
  const body = template
    ? plain(template.html)
    : [openings(trade)[variant % 3], ...points, 'Would two free samples be useful for you?'].join('\n\n');
  const isFirst = call.text('email_kind') !== 'follow_up';
  return {
    data: {
      subject: template?.subject || (isFirst ? subject : `Re: ${subject}`),
      body_text: `Hi Jonas,\n\n${body}\n\n${plain(call.text('signature')) || 'Best regards'}`,
      sample_prospect: { company_name: 'Nordwind Handels GmbH', contact_name: 'Jonas Reimann' },
    },
  };
}

const TRANSLATIONS: Record<string, string> = {
  'Best regards': '此致',
};
/** Does not really translate; marks the text so that both languages can be told apart. */
function translate(text: string): string {
  if (!text.trim() || /[\u4E00-\u9FFF]/.test(text)) return text;
  const words = plain(text);
  return TRANSLATIONS[words] ?? `【译文】${words}`;
}

export function writingRoutes(on: Routes): void {
  on.post('/agents/linkedin_outreach/email-preview', preview);
  on.post('/outreach/translate', (call) => ({
    data: { translations: toTextList(call.body['texts']).map(translate) },
  }));
  on.post('/outreach/email/signature/render', (call) => {
    const html = call.text('signature_html');
    return { data: { html, plain_text: plain(html), warnings: [] } };
  });
}
