const EMOJI =
  /^(?=.*[\p{Extended_Pictographic}\p{Regional_Indicator}\u20E3])[\p{Extended_Pictographic}\p{Emoji_Component}]+$/u;

/** Replaces emoji images by their `alt` text: WhatsApp and web mail use images that do not load elsewhere. */
export function replaceEmojiImages(body: HTMLElement): void {
  for (const picture of body.querySelectorAll('img'))
    if (EMOJI.test(picture.alt)) picture.replaceWith(picture.alt);
}
