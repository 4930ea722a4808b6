import type { GalleryEntry } from '../../gallery-entry';
import { NextStepButton } from '../step-button';
import { useOpenExternalUrl, type OpenUrlOptions } from './context';

const show = (text: string, url: string, options?: OpenUrlOptions) =>
  function Shown() {
    const open = useOpenExternalUrl();
    return (
      <NextStepButton
        text={text}
        borderRadius={8}
        paddingVertical={8}
        textSize={14}
        onPress={() => open(url, options)}
      />
    );
  };

export default {
  title: '离开提示',
  states: {
    公司官网: show('打开官网', 'gartenmoebel-hamburg.example/kontakt'),
    可能无法访问: show('打开', 'https://www.acme.example', { unreachable: true }),
    邮件: show('写邮件', 'mailto:john@acme.com', { showLinkHints: false }),
  },
} satisfies GalleryEntry;
