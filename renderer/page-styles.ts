import 'virtual:theme.css';
import './page.css';
