export {
  ADD_BUTTON_EMPTY_TOOLTIP,
  CHIP_INPUT_HINT,
  COMMA_DELIMITER_REGEX,
  GeneralChipAddInput,
} from './GeneralChipAddInput';
