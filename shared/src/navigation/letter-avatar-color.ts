const PALETTE =
  '#FF6B7A #FFB366 #FFD93D #6BCF7F #4DABF7 #9775FA #F06292 #4ECDC4 #FFB74D #AED581 #42A5F5 #BA68C8 #F48FB1 #81C784 #DCE775 #9575CD #FFAB91 #7986CB #F8BBD9 #A5D6A7'.split(
    ' ',
  );
const NEW = '新';
const BRAND = 'var(--c-brand-1)';

/** Returns the background colour for the first letter of a name; new chats use the brand colour. */
export function getAvatarBackgroundColor(text: string): string {
  return text && !text.startsWith(NEW) ? (PALETTE[text.charCodeAt(0) % PALETTE.length] ?? BRAND) : BRAND;
}
