const STEPS: Record<string, number> = {
  ArrowUp: -1,
  ArrowDown: 1,
  PageUp: -5,
  PageDown: 5,
  Home: -Infinity,
  End: Infinity,
};

/** The option that a key moves to; null for other keys. */
export function moveTimeOption(key: string, index: number, options: readonly number[]): number | null {
  const step = STEPS[key];
  if (step === undefined) return null;
  return options[Math.min(Math.max(index + step, 0), options.length - 1)] ?? null;
}

const TYPING_MS = 1000;

/** Combines digits typed in quick succession: "1", "8" selects 18. */
export function readTypedNumber(
  typed: { text: string; time: number },
  digit: string,
  now: number,
  options: readonly number[],
): number | null {
  const isSecondDigit = now - typed.time < TYPING_MS && typed.text.length === 1;
  const text = isSecondDigit && options.includes(Number(typed.text + digit)) ? typed.text + digit : digit;
  typed.text = text;
  typed.time = now;
  return options.includes(Number(text)) ? Number(text) : null;
}
