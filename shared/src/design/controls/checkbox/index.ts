export { Checkbox, Switch } from './Checkbox';
