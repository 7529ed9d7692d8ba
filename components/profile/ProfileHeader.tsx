/*
 * Shows the picture and name as one button for the account settings, and below it the choice of
 * default picture for a signed-in user without their own. The gender comes in from the parent and
 * a new choice goes back through onGender, so nothing is stored here.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon, Tap } from '@/components/ui';
import { Avatar } from '@/components/ui/Avatar';
import type { DefaultAvatarGender } from '@/lib/default-avatar';
import type { UserInfo } from '@/lib/person';
import { usePalette } from '@/lib/theme/use-theme';
import { AvatarChoice } from './AvatarChoice';

type Props = {
  /**
   * Null still draws the header, with the placeholder name and without the choice of pictures.
   */
  user: UserInfo | null;
  gender: DefaultAvatarGender;
  onGender: (gender: DefaultAvatarGender) => void;
  onPress: () => void;
};

/** Who is signed in; without a picture of their own, also the choice between the two shipped ones. */
export function ProfileHeader({ user, gender, onGender, onPress }: Props) {
  const { text, mutedIcon, cardBackground } = usePalette();
  // The choice sits outside the pressable row, so picking a picture does not also open the
  // settings. An empty avatar_url counts as having no picture.
  return (
    <View style={[styles.header, { backgroundColor: cardBackground }]}>
      <Tap label="账号设置" onPress={onPress} style={styles.person}>
        <Avatar url={user?.avatar_url} gender={gender} size={66} />
        <Text numberOfLines={1} style={[styles.name, { color: text }]}>
          {user?.nickname || '探索者'}
        </Text>
        <Icon name="chevron-forward" size={20} color={mutedIcon} />
      </Tap>
      {user && !user.avatar_url ? (
        <View style={styles.pictures}>
          <Text style={[styles.hint, { color: mutedIcon }]}>默认头像切换</Text>
          <AvatarChoice gender={gender} onChange={onGender} />
        </View>
      ) : null}
    </View>
  );
}

/**
 * The left margin of 80 is the avatar's 66 plus the row's gap of 14, which lines the choice up
 * with the name.
 */
const styles = StyleSheet.create({
  header: { borderRadius: 14, padding: 16 },
  person: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  name: { flex: 1, fontSize: 20, fontWeight: '700' },
  pictures: { flexDirection: 'row', alignItems: 'center', gap: 14, marginTop: 10, marginLeft: 80 },
  hint: { fontSize: 12 },
});
