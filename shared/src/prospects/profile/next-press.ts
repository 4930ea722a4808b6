let presses = 0;
/** Names a press, for what it opens: `initialEdit` and `initialAnalysis` are each answered once. */
export const nextPress = (): number => ++presses;
