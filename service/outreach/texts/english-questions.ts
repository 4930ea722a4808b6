import { isPlural } from '../../trade/agreement';

/** "Yes, we can ship to your warehouse." for "Can you ship to our warehouse?" and "Please confirm if you can ship to our warehouse." */
export function yesInEnglish(question: string): string {
  const plain = question.replace(/^(?:(?:and|also|so),? )+/i, '').replace(/[.?]$|[,;]? and$/, '');
  // Nothing tells where the subject of "Is the steel plate galvanised?" ends.
  if (/^(?:is|are|does|will|has|do) (?!you |we |I |it possible|th(?:is|at) )/i.test(plain))
    return `“${plain.charAt(0).toUpperCase()}${plain.slice(1)}?” Yes.`;
  const [, verb = '', subject = 'you ', rest = ''] =
    /^(can|could|do|are|is it possible to) (you |we |i )?(?:also )?(?!you |also |tell|send|quote|give|let|confirm|provide|please|think)(.+)$/i.exec(
      plain.replace(/^.*\b(?:if|whether) you /i, 'can you ').replace('can you can', 'can you'),
    ) ?? [];
  const start = { do: '', are: 'are ' }[verb.toLowerCase()] ?? 'can ';
  const words = rest
    .replaceAll(/\byour\b/g, 'OUR')
    .replaceAll(/\b(?:our|my)\b/g, 'your')
    .replaceAll(/\b(?:us|me|we)\b/g, 'you')
    .replaceAll('OUR', 'our');
  return rest && `Yes, ${/you/i.test(subject) ? 'we' : 'you'} ${start}${words}.`;
}

/** How the answer to a question begins: "The breaking load is " for "What is the breaking load?", '' for a yes or no. */
export function beginningOfAnswer(question: string, name = ''): string {
  const [, topic = ''] = /\b(?:what|how) about (?:the |your )?(.+?)\?$/i.exec(question) ?? [];
  if (topic) return `${topic.charAt(0).toUpperCase()}${topic.slice(1)}: `;
  if (/^(?:and |also )?how (?!can|could|do|would|about)/i.test(question))
    return `“${question.charAt(0).toUpperCase()}${question.slice(1)}” `;
  const [, noun = name] =
    /\b(?:what|which) (?:is |are )?(?:the |your )?((?!(?:about|do|you|we|can|would|if)\b)[\w-]+(?: (?!(?:are|is|do|does|can|will|would|you|we|that|for|per|in|on|to)\b)[\w-]+)*).*\?$/i.exec(
      question,
    ) ?? [];
  return noun && `The ${noun} ${isPlural(noun) ? 'are' : 'is'} `;
}
