import { Smartphone } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import { navigation } from '@/routing/navigation';
import styles from './page.module.css';

export const DownloadLink = () => (
  <GeneralPressable
    className={styles.download}
    accessibilityRole="link"
    hoverType="opacity"
    onPress={() => navigation.navigate('/download')}
  >
    <Smartphone size={16} aria-hidden />
    下载客户端/APP
  </GeneralPressable>
);
