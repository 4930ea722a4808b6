import { recordOrEmpty } from '../../agents/merge';
import { routes, type Call } from '../../core';
import { englishName } from '../../trade/goods';
import { cityOf } from '../../trade/sentences';
import { tradeOf } from '../../trade/trade';
import { PREVIEW_OPENINGS, PREVIEW_QUESTION } from '../texts/other-sentences';
import { plainText } from '../texts/plain-text';
import { fill } from '../texts/sentence';
import { namesFor, translateMail } from '../texts/translate';
import { readWishes } from '../texts/wishes';
import { readTemplate } from './template';

const toTextList = (value: unknown): string[] => (Array.isArray(value) ? value.map(String) : []);
/** Writes one mail of the sequence for an invented customer. Variants differ in their opening. */
function preview(call: Call) {
  const trade = tradeOf(call.world, call.me);
  const goods = englishName(trade.goods[0]);
  const subject = `Quick question about ${goods}`;
  const step = recordOrEmpty(call.body['step']);
  const opening = PREVIEW_OPENINGS[call.number('variant', 0) % PREVIEW_OPENINGS.length] ?? '';
  const template = readTemplate(step['source_template']);
  // Chinese points are instructions; a mail says only what they state about the offer.
  const points = toTextList(step['content_points']).flatMap((point) =>
    /\p{sc=Han}/u.test(point) ? readWishes([point], trade).sentences : point,
  );
  const body = template
    ? plainText(template.html)
    : [fill(opening, { goods, city: cityOf(trade) }), points.join(' '), PREVIEW_QUESTION]
        .filter(Boolean)
        .join('\n\n');
  const isFirst = call.text('email_kind') !== 'follow_up';
  return {
    data: {
      subject: template?.subject || (isFirst ? subject : `Re: ${subject}`),
      body_text: `Hi Jonas,\n\n${body}\n\n${plainText(call.text('signature')) || 'Best regards'}`,
      sample_prospect: { company_name: 'Nordwind Handels GmbH', contact_name: 'Jonas Reimann' },
    },
  };
}

export default routes((on) => {
  on.post('/agents/linkedin_outreach/email-preview', preview);
  on.post('/outreach/translate', (call) => {
    const names = namesFor(call.world, call.me);
    const texts = toTextList(call.body['texts']);
    return { data: { translations: texts.map((text) => translateMail(plainText(text), names)) } };
  });
  on.post('/outreach/email/signature/render', (call) => {
    const html = call.text('signature_html');
    return { data: { html, plain_text: plainText(html), warnings: [] } };
  });
});
