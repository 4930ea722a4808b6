import { useContext } from 'react';
import face from '../field-face.module.css';
import { FieldContext } from '../input/field-context';
import { GeneralInput, type GeneralInputProps } from '../input/GeneralInput';
import { classes, flattenStyle, type StyleProp } from '../style';
import styles from './field.module.css';

const LINE_HEIGHT = 20;

export interface GeneralTextInputProps extends Pick<
  GeneralInputProps,
  | 'value'
  | 'onChangeText'
  | 'placeholder'
  | 'type'
  | 'multiline'
  | 'numberOfLines'
  | 'editable'
  | 'keyboardType'
  | 'secureTextEntry'
  | 'maxLength'
  | 'backgroundColor'
  | 'borderColor'
  | 'paddingHorizontal'
  | 'paddingVertical'
  | 'accessibilityLabel'
  | 'testID'
  | 'webDomProps'
> {
  /** Only needed outside of a `GeneralFormField`, which passes on its error. */
  hasError?: boolean;
  minHeight?: number;
  /** With `multiline`: the height follows the text, between `minHeight` and `maxHeight`. */
  autoGrow?: boolean;
  maxHeight?: number;
  readOnly?: boolean;
  style?: StyleProp;
}

/** The text field of forms. */
export function GeneralTextInput({
  value,
  hasError = false,
  multiline = false,
  minHeight = 36,
  autoGrow = false,
  maxHeight = 280,
  readOnly = false,
  backgroundColor,
  borderColor = 'var(--c-border-1)',
  paddingVertical = multiline ? 12 : 8,
  style,
  ...input
}: GeneralTextInputProps) {
  const field = useContext(FieldContext);
  if (readOnly)
    return (
      <div
        className={classes(face['face'], face['readOnly'], styles['readOnly'])}
        style={{
          minHeight,
          paddingBlock: paddingVertical - 1,
          borderRadius: multiline ? 12 : 8,
          background: backgroundColor,
          ...flattenStyle(style),
        }}
      >
        {value.trim() || '—'}
      </div>
    );
  const grows = autoGrow && multiline;
  // An empty text area shrinks to `minHeight`; its padding is reduced, not the line height.
  const isCompact = grows && !value.trim();
  return (
    <GeneralInput
      {...input}
      value={value}
      multiline={multiline}
      backgroundColor={backgroundColor ?? 'bg_1'}
      borderColor={hasError || field.hasError ? 'var(--c-red)' : borderColor}
      borderRadius={multiline ? 12 : 8}
      fontSize={14}
      lineHeight={LINE_HEIGHT}
      showLimitLength={false}
      paddingVertical={
        isCompact ? Math.min(paddingVertical, Math.max((minHeight - LINE_HEIGHT) / 2, 0)) : paddingVertical
      }
      height={isCompact ? minHeight : undefined}
      minHeight={minHeight}
      maxHeight={grows ? maxHeight : undefined}
      invalid={hasError}
      style={[{ flex: 1 }, style]}
    />
  );
}
