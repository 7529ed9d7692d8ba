export { PlanMarket as default } from '@/components/plans/PlanMarket';
