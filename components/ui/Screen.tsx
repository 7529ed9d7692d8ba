import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { WayBack } from '@/lib/platform/way-back';
import { usePalette } from '@/lib/theme/use-theme';
import { Column } from './Column';
import { DetailScreenHeader } from './headers';
import { SmartKeyboardAvoidingView, useLowerEdge } from './SmartKeyboardAvoidingView';
import { useSafeAreaInsets } from './safe-area';

type Props = Pick<
  ComponentProps<typeof DetailScreenHeader>,
  'title' | 'titleOpacity' | 'titleOpens' | 'subtitle' | 'subtitleOpens' | 'right'
> & {
  /** Stays below the content, above the phone's edge and the keyboard. */
  foot?: ReactNode;
  /** A step within the screen, or to another than the one before. The phone's own ways back do the same. */
  onBack?: () => void;
  /** The page's colour, where it isn't the usual one. */
  color?: string;
  /** Its content takes the whole width of the window. */
  wide?: boolean;
  /** Without a header or edges, while something in it fills the window. */
  bare?: boolean;
  children: ReactNode;
};

/**
 * The frame of a screen that lies on another: header, content, foot. It keeps all of them clear of the phone's edges
 * and keyboard, and in wide windows in a column.
 */
export function Screen({ foot, onBack, color, wide, bare, children, ...header }: Props) {
  const { pageBackground, cardBackground, border, text, mutedIcon } = usePalette();
  const { left, right: rightEdge } = useSafeAreaInsets();
  const bottom = useLowerEdge();
  return (
    <SmartKeyboardAvoidingView
      style={[
        styles.fill,
        { backgroundColor: color ?? pageBackground },
        !bare && { paddingLeft: left, paddingRight: rightEdge },
      ]}
    >
      {bare ? null : (
        <DetailScreenHeader
          {...header}
          onBack={onBack}
          backgroundColor={cardBackground}
          borderColor={border}
          textColor={text}
          subtitleColor={mutedIcon}
        />
      )}
      {onBack ? <WayBack onBack={onBack} /> : null}
      <Column
        style={[styles.fill, (wide || bare) && styles.wide, { paddingBottom: foot || bare ? 0 : bottom }]}
      >
        {children}
      </Column>
      {foot ? (
        <View
          style={[
            styles.foot,
            { paddingBottom: bottom + 12, backgroundColor: cardBackground, borderColor: border },
          ]}
        >
          <Column style={styles.footColumn}>{foot}</Column>
        </View>
      ) : null}
    </SmartKeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  wide: { maxWidth: '100%' },
  foot: { paddingTop: 12, borderTopWidth: StyleSheet.hairlineWidth },
  footColumn: { paddingHorizontal: 16 },
});
