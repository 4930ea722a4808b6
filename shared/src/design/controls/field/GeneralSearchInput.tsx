import { Search, X } from 'lucide-react';
import { useRef, type KeyboardEvent } from 'react';
import face from '../field-face.module.css';
import { GeneralInput, type GeneralInputProps, type TextField } from '../input/GeneralInput';
import { isComposing } from '../input/composition';
import { Spinner } from '../loading/Spinner';
import { GeneralPressable } from '../pressable/GeneralPressable';
import { classes, flattenStyle, type StyleProp } from '../style';
import styles from './field.module.css';

export interface GeneralSearchInputProps extends Pick<
  GeneralInputProps,
  | 'value'
  | 'onChangeText'
  | 'placeholder'
  | 'onSubmitEditing'
  | 'blurOnSubmit'
  | 'editable'
  | 'autoFocus'
  | 'accessibilityLabel'
  | 'webDomProps'
  | 'testID'
> {
  loading?: boolean;
  /** Turns the search icon into a button that submits, or focuses the box while it is empty. */
  onSearchPress?: (() => void) | undefined;
  style?: StyleProp;
}

/** A search box. Reports text as it is typed, or when its composition ends; debouncing is up to the caller. */
export function GeneralSearchInput({
  loading = false,
  onSearchPress,
  style,
  accessibilityLabel,
  ...input
}: GeneralSearchInputProps) {
  const field = useRef<TextField>(null);
  const clear = () => {
    input.onChangeText('');
    field.current?.focus();
  };
  /** The first Escape clears the box, so that it does not close the surrounding dialog and lose its selection. */
  const clearOnEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || input.value === '' || isComposing(event)) return;
    event.preventDefault();
    input.onChangeText('');
  };
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- handles keys of the input inside
    <div
      className={classes(face['face'], styles['search'])}
      style={flattenStyle(style)}
      onKeyDown={clearOnEscape}
    >
      {onSearchPress ? (
        <GeneralPressable
          className={styles['searchButton']}
          accessibilityLabel="搜索"
          onPress={() => (input.value.trim() === '' ? field.current?.focus() : onSearchPress())}
        >
          <Search size={16} aria-hidden />
        </GeneralPressable>
      ) : (
        <Search size={16} className={styles['searchIcon']} aria-hidden />
      )}
      <GeneralInput
        {...input}
        ref={field}
        accessibilityLabel={accessibilityLabel ?? input.placeholder}
        backgroundColor="transparent"
        focusBorder={false}
        borderRadius={0}
        paddingVertical={0}
        paddingHorizontal={0}
        fontSize={14}
        lineHeight={20}
        height={34}
        showLimitLength={false}
        // Browsers take seconds to lay out a line of 100,000 characters, which is here only pasted by mistake.
        maxLength={1000}
        flex
      />
      {loading ? <Spinner size={16} color="var(--c-text-3)" /> : null}
      {!loading && input.value !== '' && (input.editable ?? true) ? (
        <GeneralPressable className={styles['clear']} accessibilityLabel="清空搜索" onPress={clear}>
          <X size={14} aria-hidden />
        </GeneralPressable>
      ) : null}
    </div>
  );
}
