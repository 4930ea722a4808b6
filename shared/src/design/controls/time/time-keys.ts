const STEPS: Record<string, number> = {
  ArrowUp: -1,
  ArrowDown: 1,
  PageUp: -5,
  PageDown: 5,
  Home: -Infinity,
  End: Infinity,
};

/** The option a key leads to; none for keys that do not move. */
export function moveTimeOption(key: string, index: number, options: readonly number[]): number | null {
  const step = STEPS[key];
  if (step === undefined) return null;
  return options[Math.min(Math.max(index + step, 0), options.length - 1)] ?? null;
}

const TYPING_MS = 1000;

/** Digits typed in quick succession make one number: "0", "9" and "1", "8" choose 09 and 18. */
export function readTypedNumber(
  typed: { text: string; at: number },
  digit: string,
  now: number,
  options: readonly number[],
): number | null {
  const goesOn = now - typed.at < TYPING_MS && typed.text.length === 1;
  const text = goesOn && options.includes(Number(typed.text + digit)) ? typed.text + digit : digit;
  typed.text = text;
  typed.at = now;
  return options.includes(Number(text)) ? Number(text) : null;
}
