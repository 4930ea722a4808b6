import { themeCss } from '@/design/tokens/theme-css';
import './page.css';

const sheet = document.createElement('style');
sheet.textContent = themeCss();
document.head.prepend(sheet);
