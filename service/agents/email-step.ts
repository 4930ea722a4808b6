/** One mail of an assistant's sequence, in the format of its configuration. */
export const emailStep = (
  number: number,
  goal: string,
  tone: string,
  content_points: string[],
  constraints: string[],
) => ({
  id: `email-step-${number}`,
  title: `第 ${number} 封`,
  goal,
  tone,
  content_points,
  constraints,
  notes: '',
  attachments: [],
});
