import type { Answers } from './topic';

/** Answers to questions in English. */
export const ENGLISH_TOPICS = {
  inEnglishPayment:
    'For a first order, ask for a 30% deposit and 70% before shipment. Above USD 50,000, use a letter of credit at sight. Give credit only after two orders were paid on time.',
  inEnglishPapers: `Prepare three kinds of papers:

1. **Test reports** from a laboratory that the buyer accepts.
2. **Local requirements**: the EU asks for CE and REACH where they apply, the US often for UL, FCC or FDA.
3. **Labels and manuals** in the local language.

Ask the buyer which ones he needs before you pay for tests.`,
  inEnglishPrice: `Ask first what he compares your price with. Then offer a lower price for something in return:

> We can reach your target price at 1,000 pcs without touching the material or the warranty. Would that volume work for you?`,
  inEnglishStart: `Choose one country and three products. In Europe, Germany imports the most, and the Netherlands is the easiest in English.

1. Ask me: "Find 5 importers of kitchenware in Germany".
2. Write a short mail to each of them.
3. Judge by the replies after two weeks.`,
  inEnglishBuyers:
    'Most buyers ask three things first: the price at their port, the delivery time, and the test reports. German buyers insist on punctual delivery, American ones on steady supply, Japanese ones on flawless finish.',
  inEnglish: `I can help you in three ways:

- **Find buyers**: "Find 5 importers of kitchenware in Germany"
- **Check a company**: "Do a background check on Nordwind Handels GmbH"
- **Write mails**: "Write an email to a new buyer"

Questions like this one cost nothing.`,
} satisfies Answers;
