import { TopicType } from '../../../document/vocabulary/topicType'
import { InfoItemType } from '../../../toolkit/vocabulary/topicContent/infoItems'
import type { PlaceholderTopic } from '../../engine/layoutInput'
import { runExtensionChain } from '../../extensions/extensionChain'
import { makeLazyPropertyRecord, type PropertyRules } from '../../extensions/lazyPropertyRecord'
import type { StructureFamilyContext, TopicContext } from '../../figures/topicContext'
import type { TopicExtendedAttributes } from '../../figures/topicFigure'
import { type LookRecords, lookOf } from './topicLook'

const RECORDS_BEHIND: LookRecords = { own: [], parent: ['extendedAttributes'] }

export function computeTopicExtendedAttributes(context: TopicContext): TopicExtendedAttributes {
  return makeLazyPropertyRecord(
    context,
    'extendedAttributes',
    rules,
    context.extensions.topicExtensions?.extendedAttributes,
    { copyRecord: copyExtendedAttributes, look: lookOf(context, RECORDS_BEHIND) },
  )
}

type AttributesContext = Omit<StructureFamilyContext, 'structureClass'>

/** The name of the structure family that has the class; null when none claims it. */
export function structureFamilyOfClass(context: AttributesContext, structureClass: string): string | null {
  return runExtensionChain(
    { ...context, structureClass },
    () => null,
    context.extensions.topicExtensions?.structureFamily,
  )
}

// The rules that answer null are the places where a structure forces, prefers or recommends its own family.
const rules: PropertyRules<TopicContext, 'extendedAttributes', TopicExtendedAttributes> = {
  parentStructureFamily: context => parentOfAttached(context)?.structureFamily ?? null,
  parentDesiredStructureClass: context => parentOfAttached(context)?.desiredStructureClass ?? null,
  primarilyForcedStructureFamily: () => null,
  parentForcedStructureFamily: () => null,
  userSpecifiedStructureClass: ({ topicFigure }) => topicFigure.modelAttributes.structureClass,
  userSpecifiedStructureFamily: context => familyOf(context, context.extendedAttributes.userSpecifiedStructureClass),
  parentPreferredStructureFamily: () => null,
  skeletonRecommendedStructureClass: ({ sheetFigure, topicFigure }) => {
    const { skeletonStructures } = sheetFigure.modelAttributes
    const { levelClass, primaryClass } = topicFigure.modelAttributes
    const classOfLevel = levelClass === null ? undefined : skeletonStructures.get(levelClass)
    return classOfLevel ?? skeletonStructures.get(primaryClass) ?? null
  },
  skeletonRecommendedStructureFamily: context =>
    familyOf(context, context.extendedAttributes.skeletonRecommendedStructureClass),
  validatedSkeletonRecommendedStructureClass: ({ extendedAttributes }) => {
    const { userSpecifiedStructureFamily, skeletonRecommendedStructureFamily } = extendedAttributes
    const isOverruled =
      userSpecifiedStructureFamily !== null && userSpecifiedStructureFamily !== skeletonRecommendedStructureFamily
    return isOverruled ? null : extendedAttributes.skeletonRecommendedStructureClass
  },
  validatedSkeletonRecommendedStructureFamily: context =>
    familyOf(context, context.extendedAttributes.validatedSkeletonRecommendedStructureClass),
  parentRecommendedStructureFamily: () => null,
  fallbackStructureFamily: () => 'logic-chart',
  allowsRadialStructures: ({ topicFigure }) => {
    const { topicType } = topicFigure.modelAttributes
    return topicType === TopicType.Root || topicType === TopicType.Detached
  },
  desiredStructureClass: ({ extendedAttributes }) =>
    extendedAttributes.userSpecifiedStructureClass ?? extendedAttributes.validatedSkeletonRecommendedStructureClass,
  structureFamily: ({ extendedAttributes }) =>
    extendedAttributes.primarilyForcedStructureFamily ??
    extendedAttributes.parentForcedStructureFamily ??
    extendedAttributes.userSpecifiedStructureFamily ??
    extendedAttributes.parentPreferredStructureFamily ??
    extendedAttributes.validatedSkeletonRecommendedStructureFamily ??
    extendedAttributes.parentRecommendedStructureFamily ??
    extendedAttributes.fallbackStructureFamily,
  availableInfoItemTypes: () => [],
  infoItemType: ({ extendedAttributes }) => {
    const [first = null, ...others] = extendedAttributes.availableInfoItemTypes
    return others.length > 0 ? InfoItemType.Multiple : first
  },
  isHrefMutable: () => true,
  isPlaceholderTopic: context => placeholderOf(context) !== undefined,
  placeholderTopicIgnoresJustification: context => placeholderOf(context)?.ignoresJustification ?? false,
  placeholderTopicNodeOpacity: context => placeholderOf(context)?.nodeOpacity ?? 1,
  isNodeContentOutsideNodeShape: () => false,
}

function parentOfAttached({ topicFigure, parentTopicFigure }: TopicContext): TopicExtendedAttributes | null {
  if (topicFigure.modelAttributes.topicType !== TopicType.Attached) return null
  return parentTopicFigure()?.extendedAttributes ?? null
}

function familyOf(context: AttributesContext, structureClass: string | null): string | null {
  return structureClass === null ? null : structureFamilyOfClass(context, structureClass)
}

function placeholderOf(context: TopicContext): PlaceholderTopic | undefined {
  return context.input.placeholderTopics?.find(({ id }) => id === context.topicId)
}

function copyExtendedAttributes(record: TopicExtendedAttributes): TopicExtendedAttributes {
  return {
    parentStructureFamily: record.parentStructureFamily,
    parentDesiredStructureClass: record.parentDesiredStructureClass,
    primarilyForcedStructureFamily: record.primarilyForcedStructureFamily,
    parentForcedStructureFamily: record.parentForcedStructureFamily,
    userSpecifiedStructureClass: record.userSpecifiedStructureClass,
    userSpecifiedStructureFamily: record.userSpecifiedStructureFamily,
    parentPreferredStructureFamily: record.parentPreferredStructureFamily,
    skeletonRecommendedStructureClass: record.skeletonRecommendedStructureClass,
    skeletonRecommendedStructureFamily: record.skeletonRecommendedStructureFamily,
    validatedSkeletonRecommendedStructureClass: record.validatedSkeletonRecommendedStructureClass,
    validatedSkeletonRecommendedStructureFamily: record.validatedSkeletonRecommendedStructureFamily,
    parentRecommendedStructureFamily: record.parentRecommendedStructureFamily,
    fallbackStructureFamily: record.fallbackStructureFamily,
    allowsRadialStructures: record.allowsRadialStructures,
    desiredStructureClass: record.desiredStructureClass,
    structureFamily: record.structureFamily,
    availableInfoItemTypes: record.availableInfoItemTypes,
    infoItemType: record.infoItemType,
    isHrefMutable: record.isHrefMutable,
    isPlaceholderTopic: record.isPlaceholderTopic,
    placeholderTopicIgnoresJustification: record.placeholderTopicIgnoresJustification,
    placeholderTopicNodeOpacity: record.placeholderTopicNodeOpacity,
    isNodeContentOutsideNodeShape: record.isNodeContentOutsideNodeShape,
  }
}
