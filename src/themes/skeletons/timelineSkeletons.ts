/*
 * Describes the skeletons that run along a line: timelines and fishbones. Both functions return
 * fresh lists of plain descriptions, which are gathered in the table of groups and turned into
 * themes by makeSkeletonTheme. A form combines a structure, a manner, a font, branch lines and a
 * style for each of three topic levels. Structures recur within a list, so the other parts have to
 * tell the forms apart; a test fails if two skeletons end up with the same theme and structure
 * style.
 */
import { FillPattern } from '../../toolkit/vocabulary/patterns'
import {
  ArrowShapeClass as Arrow,
  BranchConnectionClass as Line,
  TopicShapeClass as Shape,
} from '../../toolkit/vocabulary/shapeIds'
import { FishboneStructureClass, TimelineStructureClass } from '../../toolkit/vocabulary/structureClasses'
import {
  bare,
  bold,
  filled,
  handDrawn,
  heavy,
  italic,
  medium,
  outlined,
  regular,
  type SkeletonForm,
  semibold,
  sharp,
  soft,
  uppercase,
} from './skeletonForm'

/**
 * Three of the six are horizontal and differ in manner and font. The hand-drawn form comes last,
 * as the test expects; its main topic sets fillPattern after the spread, so the thin hachure wins
 * over any pattern that filled may give. The first width is the larger one throughout, for example
 * 8 against 2 on the underground line.
 */
export const timelineSkeletons = (): readonly SkeletonForm[] => [
  {
    id: '2f0afb8d995a55939d8ff954ea',
    structure: TimelineStructureClass.Horizontal,
    manner: soft,
    font: 'Lumenhand',
    branches: { line: Line.RoundedElbow, widths: [3, 2] },
    central: filled(Shape.RoundedRect, bold(26)),
    main: filled(Shape.RoundedRect, medium(17)),
    sub: bare(regular(14)),
  },
  // Stops of an underground line.
  {
    id: '85188f38c3ba2741c61ba94de8',
    structure: TimelineStructureClass.SidedHorizontal,
    manner: soft,
    font: 'Lumenhand Rounded',
    branches: { line: Line.RoundedElbow, widths: [8, 2] },
    central: filled(Shape.EllipseRect, heavy(26)),
    main: outlined(Shape.EllipseRect, bold(17), 3),
    sub: bare(medium(14)),
  },
  // Chapters down a page.
  {
    id: 'cf2bb698b7199f86e41ffbe381',
    structure: TimelineStructureClass.Vertical,
    manner: soft,
    font: 'Lumenhand Serif Title, serif',
    branches: { line: Line.Fold, widths: [3, 1.5] },
    central: bare(heavy(36)),
    main: filled(Shape.Rect, bold(18)),
    sub: bare(italic(regular(15))),
  },
  // Milestones.
  {
    id: 'e56bba21bd999bd979e0aaa696',
    structure: TimelineStructureClass.Horizontal,
    manner: sharp,
    font: 'Lumenhand Condense',
    branches: { line: Line.Elbow, widths: [2, 1], arrow: Arrow.Triangle },
    central: filled(Shape.LabelCompact, uppercase(heavy(28))),
    main: filled(Shape.HorizontalHexagon, uppercase(bold(17))),
    sub: outlined(Shape.Underline, regular(14), 1),
  },
  // A spine with years.
  {
    id: '0e6bc7ed-154e-431c-96ef-5323f13d6545',
    structure: TimelineStructureClass.SymmetricVertical,
    manner: soft,
    font: 'Montserrat',
    branches: { line: Line.Curve, widths: [5, 2] },
    central: filled(Shape.Ellipse, bold(28)),
    main: filled(Shape.Ellipse, semibold(18)),
    sub: outlined(Shape.EllipseRect, medium(15), 2),
  },
  {
    id: '0faa01d612f995b9198b39a769',
    structure: TimelineStructureClass.Horizontal,
    manner: handDrawn,
    font: 'Lumenhand Hand',
    branches: { line: Line.RoundedElbow, widths: [3, 2] },
    central: filled(Shape.RoundedRect, bold(28)),
    main: { ...filled(Shape.Ellipse, bold(19)), fillPattern: FillPattern.HachureThin },
    sub: bare(regular(16)),
  },
]

/**
 * Both left-headed forms use straight lines with the widths 3 and 2, so manner, font and topic
 * shapes make the difference. The laboratory report is the only right-headed one, and it passes 6
 * to outlined for its central topic against 1 for the main topics and subtopics.
 */
export const fishboneSkeletons = (): readonly SkeletonForm[] => [
  {
    id: '041a2b078e2986e953fe6b71af',
    structure: FishboneStructureClass.LeftHeaded,
    manner: soft,
    font: 'Lumenhand',
    branches: { line: Line.Straight, widths: [3, 2] },
    central: filled(Shape.RoundedRect, bold(26)),
    main: filled(Shape.RoundedRect, medium(17)),
    sub: bare(regular(14)),
  },
  // A laboratory report.
  {
    id: '401842e4d049428cfe841a1879',
    structure: FishboneStructureClass.RightHeaded,
    manner: sharp,
    font: 'Lumenhand Condense',
    branches: { line: Line.Straight, widths: [6, 1] },
    central: outlined(Shape.Rect, uppercase(heavy(28)), 6),
    main: outlined(Shape.Rect, uppercase(semibold(16)), 1),
    sub: outlined(Shape.Underline, regular(14), 1),
  },
  {
    id: '233845a43c18f189d5ecc83e36',
    structure: FishboneStructureClass.LeftHeaded,
    manner: handDrawn,
    font: 'Lumenhand Hand',
    branches: { line: Line.Straight, widths: [3, 2] },
    central: filled(Shape.Ellipse, bold(30)),
    main: filled(Shape.EllipseRect, bold(19)),
    sub: bare(regular(16)),
  },
]
