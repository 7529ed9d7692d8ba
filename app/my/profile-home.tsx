import { Redirect } from 'expo-router';
import { OwnProfilePage } from '@/components/profile/OwnProfilePage';
import { LANDING } from '@/lib/navigation';
import { usePerson } from '@/lib/person';

export default function ProfileHomeScreen() {
  const person = usePerson();
  if (person === undefined) return null;
  return person ? <OwnProfilePage user={person} /> : <Redirect href={LANDING} />;
}
