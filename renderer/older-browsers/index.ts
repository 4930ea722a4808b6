import './functions';
import './styles';
