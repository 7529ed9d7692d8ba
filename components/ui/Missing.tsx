import { StyleSheet, View } from 'react-native';
import { goBack, openSignIn } from '@/lib/navigation';
import { useIsGuest } from '@/lib/person';
import { type EmptyProps, EmptyState, GuestLoginBanner } from './states';

/** Stands in for what has gone, or isn't the viewer's to see. A guest may find it once they have signed in. */
export const Missing = (props: EmptyProps) => (
  <View>
    {useIsGuest() ? <GuestLoginBanner onPress={openSignIn} style={styles.guest} /> : null}
    <EmptyState description="可能已被删除或暂不可访问" ctaLabel="返回" onCtaPress={goBack} {...props} />
  </View>
);

const styles = StyleSheet.create({ guest: { margin: 16, marginBottom: 0 } });
