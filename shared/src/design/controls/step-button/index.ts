export { NextStepButton } from './NextStepButton';
