import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { openLanding } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { Screen } from './Screen';
import { GuestLoginBanner } from './states';

/** A screen that only a signed-in learner has; a guest is asked to sign in there, under its title. */
export function SignedIn({ title, children }: { title: string; children: ReactNode }) {
  const person = usePerson();
  if (person) return children;
  return (
    <Screen title={title}>
      {person === null ? <GuestLoginBanner onPress={openLanding} style={styles.guest} /> : null}
    </Screen>
  );
}

const styles = StyleSheet.create({ guest: { margin: 16 } });
