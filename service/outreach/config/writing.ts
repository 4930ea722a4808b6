import { recordOrEmpty, routes, type Call } from '../../core';
import { tradeOf } from '../../trade/trade';
import { mailTexts } from '../texts/first-mails';
import { namesFor } from '../texts/names';
import { plainText } from '../texts/plain-text';
import { translateMail } from '../texts/sentences';
import { pointsIn, readTemplate } from './template';

const toTextList = (value: unknown): string[] => (Array.isArray(value) ? value.map(String) : []);
const CUSTOMERS = [
  { company_name: 'Nordwind Handels GmbH', contact_name: 'Jonas Reimann' },
  { company_name: 'Clairval Distribution SARL', contact_name: 'Camille Perrin' },
];

/** Writes a mail of the sequence as an invented customer would get it; each variant is for another one. */
function preview(call: Call) {
  const customer = CUSTOMERS[call.number('variant', 0) % CUSTOMERS.length]!;
  const step = recordOrEmpty(call.body['step']);
  const template = readTemplate(step['source_template']);
  const [first, followUp] = mailTexts(customer.company_name, tradeOf(call.world, call.me));
  const { subject, lines } = (call.text('email_kind') === 'follow_up' ? followUp : first)!;
  const body = template ? plainText(template.html) : [...lines, ...pointsIn(step)].join('\n\n');
  return {
    data: {
      subject: template?.subject || subject,
      body_text: `Hi ${customer.contact_name.split(' ')[0]},\n\n${body}\n\n${plainText(call.text('signature')) || 'Best regards'}`,
      sample_prospect: customer,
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
