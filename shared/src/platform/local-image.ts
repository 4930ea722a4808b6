import { isNativeMobile, Platform } from './platform';

export interface ImageSource {
  uri: string;
}

/** The images included in the native phone app, by folder. */
const PHONE_IMAGES: Record<string, string> = {
  '': 'uzo-light splash',
  'navigation/':
    'chat_list_icon chat_list_selected file_list_icon file_list_selected ali_list_icon ali_list_selected',
  'file/': 'pdf csv docx pptx rtf html md txt xlsx tendata file_toast',
  'icon/':
    'file_search stars edit ask text_select message_bubbles export link_break link ali_chat_open camera photo ' +
    'file_search_blue stars_blue edit_blue link-white empty-message-logo loading_logo translate retry ' +
    'find_history email email_selected phone report_count business info_card thinking_check',
  'vostrel/': 'vostrel_220_3x vostrel_220_2x vostrel_logo_2x vostrel_logo_3x splash',
  'customer/': 'doc_type_3x customer_empty_3x public_pool_group_flow',
  'inbox/': 'message_avatar',
  'agent/': 'wecom',
  'credit/': 'wecom_customer_service_qr',
  'outreach/':
    'outreach_create urge-hacker urge-puff prospect-list-flow-arrow_3x targeting-flow-arrow_3x three_people ' +
    'woman overview-target',
  'outreach/avatars/': [
    ...Array.from({ length: 16 }, (_, index) => `outreach_avatar_${String(index + 1).padStart(2, '0')}`),
    'outreach_avatar_mimi',
  ].join(' '),
};
const IMAGE_ALIASES: Record<string, string> = { 'uzo-light.png': 'vostrel/vostrel_220_2x.png' };

let phoneImages: Map<string, ImageSource> | undefined;

/** The images included in the phone app, by name; empty on other platforms. */
export function getMobileImageMap(): ReadonlyMap<string, ImageSource> {
  phoneImages ??= new Map(
    Platform.OS === 'ios' || Platform.OS === 'android'
      ? Object.entries(PHONE_IMAGES).flatMap(([folder, names]) =>
          names.split(' ').map((name): [string, ImageSource] => {
            const path = `${folder}${name}.png`;
            return [path, { uri: `./assets/${IMAGE_ALIASES[path] ?? path}` }];
          }),
        )
      : [],
  );
  return phoneImages;
}

/** Returns the address of an image of the client, by its path below `assets/`. */
export function getLocalImageSource(name: string): ImageSource {
  const builtIn = isNativeMobile() ? getMobileImageMap().get(name) : undefined;
  if (builtIn) return builtIn;
  const fromFile = typeof window !== 'undefined' && window.location.protocol === 'file:';
  return { uri: `${fromFile && !isNativeMobile() ? './' : '/'}assets/${name}` };
}
