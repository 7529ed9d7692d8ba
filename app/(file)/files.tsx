import { StyleSheet } from 'react-native';
import { Library } from '@/components/library/Library';
import { Daylight, GuestLoginBanner, Screen } from '@/components/ui';
import { openLanding } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { useTextParam } from '@/lib/route-params';

export default function FilesScreen() {
  const tab = useTextParam('tab').trim();
  const kind = useTextParam('kind').trim();
  const person = usePerson();
  return (
    <Daylight>
      {person ? (
        <Library key={`${tab} ${kind}`} tab={tab} kind={kind} />
      ) : (
        <Screen title="内容管理">
          {person === null ? <GuestLoginBanner onPress={openLanding} style={styles.guest} /> : null}
        </Screen>
      )}
    </Daylight>
  );
}

const styles = StyleSheet.create({ guest: { margin: 16 } });
