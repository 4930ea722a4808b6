/** What a button has put into the text box last. As long as nobody has changed it, the next prompt takes its place. */
export const lastPrompt = { text: '', isQuestion: false };
