/*
 * Draws the notices that stand over content or in its place: a failed load, an empty list, a
 * request to sign in. They hold no state of their own; words, colours and handlers come from the
 * caller. The plain error banner knows nothing of the scheme and defaults to light colours, which
 * the themed one replaces in the dark. The other two read the scheme themselves.
 */
import { StyleSheet, Text, View, type ViewProps } from 'react-native';
import { HomePreviewTheme } from '@/lib/theme/colors';
import { useColorScheme, usePalette } from '@/lib/theme/use-theme';
import { Icon, type IconName } from './Icon';
import { Tap } from './Tap';

type ErrorProps = {
  message?: string;
  /**
   * Without it the banner has no retry button, only the message.
   */
  onRetry?: () => void;
  retryLabel?: string;
  textColor?: string;
  /**
   * Colours the retry label, and follows `textColor` when left out.
   */
  subTextColor?: string;
  backgroundColor?: string;
};

/**
 * Spread as props into `ErrorBanner`, so the keys must keep the names used in `ErrorProps`. The
 * banner's border isn't among them: it is fixed in the styles and the same in both schemes.
 */
export const ErrorBannerDarkColors = {
  backgroundColor: 'rgba(127,29,29,0.35)',
  textColor: '#fecaca',
  subTextColor: '#fca5a5',
};

/** One line over a page whose load failed. */
export function ErrorBanner({
  message = '',
  onRetry,
  retryLabel = '重试',
  textColor = '#b91c1c',
  subTextColor = textColor,
  backgroundColor = '#fef2f2',
}: ErrorProps) {
  // An absent, empty or blank message draws nothing, so a caller can leave the banner in place and
  // pass it the error text only when there is one.
  if (!message.trim()) return null;
  return (
    <View role="alert" style={[styles.error, { backgroundColor }]}>
      <Icon name="alert-circle" size={18} color={textColor} />
      <Text numberOfLines={3} style={[styles.errorText, { color: textColor }]}>
        {message.trim()}
      </Text>
      {onRetry ? (
        <Tap onPress={onRetry}>
          <Text style={[styles.retry, { color: subTextColor }]}>{retryLabel}</Text>
        </Tap>
      ) : null}
    </View>
  );
}

/** The banner in the colours of the scheme in force. */
export function ThemedErrorBanner(props: Pick<ErrorProps, 'message' | 'onRetry'>) {
  // Spreading `false` adds nothing, so in the light scheme the banner's own defaults hold. The
  // type of `props` leaves out the colours, which keeps callers from mixing theirs with the dark
  // set.
  return <ErrorBanner {...(useColorScheme() === 'dark' && ErrorBannerDarkColors)} {...props} />;
}

/**
 * Left out, the title and description colours follow the scheme, while those of the icon and the
 * button are the same in light and dark.
 */
export type EmptyProps = {
  icon?: IconName;
  title: string;
  description?: string;
  /**
   * The button is drawn only when both this and `onCtaPress` are given; a label alone shows
   * nothing.
   */
  ctaLabel?: string;
  onCtaPress?: () => void;
  iconColor?: string;
  titleColor?: string;
  descColor?: string;
  ctaBgColor?: string;
  ctaTextColor?: string;
};

/** Stands where a list is empty or a thing is missing. */
export function EmptyState({
  icon = 'folder-open-outline',
  title,
  description,
  ctaLabel,
  onCtaPress,
  iconColor = '#9ca3af',
  titleColor,
  descColor,
  ctaBgColor = HomePreviewTheme.primary,
  ctaTextColor = '#fff',
}: EmptyProps) {
  // Serves only as a fallback: `titleColor` and `descColor` win in both schemes, so a caller that
  // sets them has to see to the dark one itself.
  const dark = useColorScheme() === 'dark';
  return (
    <View style={styles.empty}>
      <Icon name={icon} size={40} color={iconColor} />
      <Text style={[styles.emptyTitle, { color: titleColor ?? (dark ? '#d1d5db' : '#374151') }]}>
        {title}
      </Text>
      {description ? (
        <Text
          numberOfLines={4}
          style={[styles.emptyText, { color: descColor ?? (dark ? '#9ca3af' : '#6b7280') }]}
        >
          {description}
        </Text>
      ) : null}
      {ctaLabel && onCtaPress ? (
        <Tap onPress={onCtaPress} dim={0.85} style={[styles.cta, { backgroundColor: ctaBgColor }]}>
          <Text style={[styles.ctaText, { color: ctaTextColor }]}>{ctaLabel}</Text>
        </Tap>
      ) : null}
    </View>
  );
}

type GuestProps = {
  title?: string;
  description?: string;
  buttonLabel?: string;
  /**
   * The button is drawn whether or not this is given.
   */
  onPress?: () => void;
  style?: ViewProps['style'];
};

/** Asks a guest to sign in, in place of what needs an account. */
export function GuestLoginBanner({
  title = '登录后可使用完整功能哦',
  description = '登录后可同步学习进度、课程与个性化建议',
  buttonLabel = '去登录',
  onPress,
  style,
}: GuestProps) {
  const { softBackground, text, mutedIcon, border, primary } = usePalette();
  // The dark scheme uses the palette's border, the light one a faint tint of its own. The caller's
  // `style` comes after both in the list, so it can replace the border, the background or the
  // spacing.
  const borderColor = useColorScheme() === 'dark' ? border : 'rgba(99, 102, 241, 0.18)';
  return (
    <View role="alert" style={[styles.guest, { backgroundColor: softBackground, borderColor }, style]}>
      <View style={styles.bubble}>
        <Icon name="person-circle-outline" size={20} color={primary} />
      </View>
      <View style={styles.guestWords}>
        <Text numberOfLines={1} style={[styles.guestTitle, { color: text }]}>
          {title}
        </Text>
        <Text numberOfLines={2} style={[styles.guestText, { color: mutedIcon }]}>
          {description}
        </Text>
      </View>
      <Tap onPress={onPress} dim={0.85} style={[styles.guestButton, { backgroundColor: primary }]}>
        <Text style={styles.guestButtonText}>{buttonLabel}</Text>
      </Tap>
    </View>
  );
}

/**
 * `errorText` takes the room left over in its row and may shrink below its natural width, so a
 * long message wraps, up to three lines, and doesn't push the retry label out of the banner.
 */
const styles = StyleSheet.create({
  error: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginHorizontal: 16,
    marginBottom: 8,
    paddingHorizontal: 12,
    paddingVertical: 10,
    borderRadius: 10,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(185, 28, 28, 0.25)',
  },
  errorText: { flex: 1, minWidth: 0, fontSize: 13, lineHeight: 18 },
  retry: { fontSize: 13, fontWeight: '600' },
  empty: { alignItems: 'center', paddingVertical: 28, paddingHorizontal: 24 },
  emptyTitle: { marginTop: 12, marginBottom: 6, fontSize: 16, fontWeight: '600', textAlign: 'center' },
  emptyText: { marginBottom: 16, fontSize: 14, lineHeight: 20, textAlign: 'center' },
  cta: {
    minWidth: 120,
    alignItems: 'center',
    borderRadius: 999,
    paddingHorizontal: 20,
    paddingVertical: 10,
  },
  ctaText: { fontSize: 14, fontWeight: '600' },
  guest: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderRadius: 12,
    borderWidth: 1,
    paddingHorizontal: 12,
    paddingVertical: 10,
  },
  bubble: {
    width: 32,
    height: 32,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(99, 102, 241, 0.12)',
  },
  guestWords: { flex: 1 },
  guestTitle: { fontSize: 13, fontWeight: '700' },
  guestText: { marginTop: 2, fontSize: 11, lineHeight: 15 },
  guestButton: {
    height: 30,
    minWidth: 64,
    borderRadius: 15,
    paddingHorizontal: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  guestButtonText: { color: '#ffffff', fontSize: 12, fontWeight: '700' },
});
