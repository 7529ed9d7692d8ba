export { PlansHub as default } from '@/components/plans/PlansHub';
