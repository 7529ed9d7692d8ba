import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { CutTitle } from './CutTitle';
import { Icon, type IconName } from './Icon';
import { Spinner } from './Spinner';
import { Tap } from './Tap';

type Props = {
  title: string;
  /** How the title ends, where that has to stay when it is cut. */
  titleEnd?: string;
  /** Of the title, where it warns. */
  color?: string;
  /** How many the title may take. */
  lines?: number;
  subtitle?: string;
  subtitleLines?: number;
  icon?: IconName;
  iconColor?: string;
  /** A mark of the row's own in place of the icon. */
  left?: ReactNode;
  right?: ReactNode;
  onPress?: () => void;
  onLongPress?: () => void;
  disabled?: boolean;
  /** Turns a wheel in place of the arrow. */
  busy?: boolean;
  /** What a press does, where the words of the row don't say it. */
  label?: string;
  /** Stands in place of the arrow, where a press opens no page. */
  end?: IconName;
  /** It unfolds something below it, and whether that is there. */
  open?: boolean;
  /** A hairline above, for every row of a card but the first. */
  divided?: boolean;
};

/** A row of a menu or a list: a mark, one or two lines, and where it leads. */
export function ListRow({
  title,
  titleEnd,
  color,
  lines = 1,
  subtitle,
  subtitleLines = 1,
  icon,
  iconColor,
  left,
  right,
  onPress,
  onLongPress,
  disabled,
  busy,
  label,
  end,
  open,
  divided,
}: Props) {
  const { text, mutedIcon, border, primary } = usePalette();
  const row = (
    <>
      {left}
      {icon ? <Icon name={icon} size={20} color={iconColor ?? primary} /> : null}
      <View style={styles.words}>
        {titleEnd ? (
          <CutTitle title={title} end={titleEnd} style={styles.title} />
        ) : (
          <Text numberOfLines={lines} style={[styles.title, { color: color ?? text }]}>
            {title}
          </Text>
        )}
        {subtitle ? (
          <Text numberOfLines={subtitleLines} style={[styles.subtitle, { color: mutedIcon }]}>
            {subtitle}
          </Text>
        ) : null}
      </View>
      {right}
      {busy ? (
        <Spinner />
      ) : onPress ? (
        <Icon
          name={end ?? (open ? 'chevron-up' : 'chevron-forward')}
          size={end ? 20 : 18}
          color={end ? primary : mutedIcon}
        />
      ) : null}
    </>
  );
  const style = [styles.row, divided && { borderTopWidth: StyleSheet.hairlineWidth, borderColor: border }];
  return onPress ? (
    <Tap
      onPress={onPress}
      onLongPress={onLongPress}
      disabled={disabled}
      busy={busy}
      aria-expanded={open}
      label={label ?? [title, subtitle].filter(Boolean).join('，')}
      style={style}
    >
      {row}
    </Tap>
  ) : (
    <View style={style}>{row}</View>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 10,
  },
  words: { flex: 1 },
  title: { fontSize: 15 },
  subtitle: { fontSize: 12, marginTop: 3 },
});
