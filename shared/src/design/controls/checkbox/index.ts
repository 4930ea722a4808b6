export { Checkbox, Switch, type CheckboxProps } from './Checkbox';
