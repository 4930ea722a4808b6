let presses = 0;
/** Names a press that asks for a company's form, for `initialEdit`. */
export const nextEditRequest = (): number => ++presses;
