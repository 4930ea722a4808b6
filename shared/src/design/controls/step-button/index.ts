export { NextStepButton, type NextStepButtonProps } from './NextStepButton';
